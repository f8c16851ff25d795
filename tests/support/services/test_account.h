#pragma once
#include "engine/data/preferences.h"
#include "tests/support/test_game.h"

/// A game-centre server that outlives the games of a test, which meet at it one after the other like phones.
///
///     TestCloud cloud;
///     TestGame game({.page = "Main", .prepare = cloud.connecting(TestIsland::wonUpTo(2))});
///     TestAccount(game).signIn();
class TestCloud {
public:
    TestCloud();
    /// For `prepare`: `then`, on a phone whose cloud saves go here.
    std::function<void()> connecting(std::function<void()> then = {});

    // These need a running game.
    void put(const std::string& plainSave, int64_t time);  ///< as the same player's other phone
    std::string held();                                    ///< the player's save, deciphered; "" without one
    int uploads() const { return int(services.calls("/saveprogress").size()); }
    /// Answers the requests of one path so, from now on.
    void answer(const std::string& path, backstage::Services::Scripted answer);
    static std::string sealed(const std::string& json);  ///< as a body travels
    static engine::Any opened(const std::string& body);

    backstage::Services services;

private:
    static engine::Any ask(const std::string& path, engine::Any::Map request);
};

/// A player on the main page, and their account.
class TestAccount {
public:
    explicit TestAccount(TestGame& game) : game_(game) {}

    void openSettings();
    void signIn();   ///< from the settings, until the server has answered
    void signOut();  ///< the same, with the confirmation
    void waitFor(const std::string& popup, engine::Seconds limit = 5);
    void choose(const std::string& side);  ///< "here" or "online", and confirms; does not wait for a reload
    void closePopups();

    /// For `prepare`: signed in on an earlier day, whose last upload bears this time.
    static void storeLogin(int64_t lastUpload);
    /// For `prepare`: the phone is as it was when this was called.
    static std::function<void()> keepPhone();

private:
    TestGame& game_;
};
