#pragma once
#include <functional>
#include <string>

namespace backstage {

struct Advert {
    std::string text;
    double length = 5;          ///< seconds on the card's countdown
    double skippableAfter = 2;  ///< from then on a tap closes the card
};

struct Question {
    std::string title, text;
    std::string yes = "OK", no = "";  ///< without a `no` it is only a notice
};

/// Where the local host meets the player. The game's window draws it above everything else; without a window the host
/// answers by script. Each call is answered once, never within the call.
class Stage {
public:
    virtual ~Stage() = default;
    virtual void showAdvert(const Advert& advert, std::function<void(bool watchedToTheEnd)> closed) = 0;
    virtual void ask(const Question& question, std::function<void(bool yes)> answered) = 0;  ///< may be none
    virtual void showBanner(const std::string& text) = 0;                                    ///< "" takes it away
    virtual void step(double /*realSeconds*/) {}                                             ///< once per frame
};

/// Answers without a player, after a while.
class ScriptedStage : public Stage {
public:
    bool watches = true, saysYes = true;
    double delay = 0;    ///< real seconds; an answer comes at the earliest in the next frame
    std::string banner;  ///< what a player would see now
    std::vector<Question> asked;
    bool holdsAdverts = false;  ///< an advert stays until `closeAdvert` is taken out and called
    std::function<void(bool watchedToTheEnd)> closeAdvert;

    void showAdvert(const Advert& advert, std::function<void(bool)> closed) override;
    void ask(const Question& question, std::function<void(bool)> answered) override;
    void showBanner(const std::string& text) override { banner = text; }
    void step(double realSeconds) override;

private:
    struct Answer {
        double left;
        std::function<void()> give;
    };
    std::vector<Answer> answers_;
};

}
