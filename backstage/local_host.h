#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "backstage/services.h"
#include "backstage/stage.h"
#include "engine/host/host.h"

namespace backstage {

/// Stands in for the program that surrounds the game on a phone: adverts, the shop's billing, sign-in, the device. It
/// speaks that program's numbered actions and messages, keeps purchases in a file of its own, and takes no money.
class LocalHost : public engine::Host {
public:
    /// Without a stage nobody sees anything: a `ScriptedStage` answers.
    explicit LocalHost(std::unique_ptr<Stage> stage = nullptr);

    /// Runs the services inside this process: they answer for `hostName`, at the game's own time, and to this game only.
    void serve(const std::string& hostName, Services::Options options);
    Services* services() { return services_.get(); }  ///< none before `serve`
    static void describeDevice();                     ///< fills the game's facts on the device in from this machine

    // What it answers; settings and tests change these at any time.
    std::string channel = "GOOGLE_PLAY";  ///< the shop that the game was installed from
    std::string consent = "11";           ///< to data leaving the device: "00" not asked yet, "10" refused, "11" given
    std::string installNetwork = "Organic";
    std::string playerId = "local-player", playerName = "Local Player";
    std::string language;  ///< of the channel: "chinese", "english" or none
    bool advertsReady = true, allowsStore = true;
    int purchaseResult = 0;  ///< of a confirmed purchase: 0 paid, 200 or 300 bad receipt or product, 400 other failure
    bool takesEveryPayment = false;  ///< also one that it answers with a failure
    double finishTime = 0;           ///< real seconds for which its list still names a purchase that the game finished
    /// Seconds by which the date of the services is ahead of the device's: a wrong clock outlives the game.
    static inline int64_t serversAhead = 0;
    /// Takes the billing service's messages in place of the game, to hand them on late, twice or in another order.
    std::function<void(const std::string& message)> billingPost;

    /// A payment from an earlier day goes through, as one does that is made at a counter.
    void completePayment(const std::string& sku);

    struct Call {
        std::string className, method;
        std::vector<engine::HostArgument> arguments;
        int action() const;        ///< the first argument; -1 when it is a text
        std::string text() const;  ///< the last argument
    };
    /// Every call so far, the oldest first.
    const std::vector<Call>& calls() const { return calls_; }
    /// Answers in place of the host where it returns a text; the call then has no other effect.
    std::function<std::optional<std::string>(const Call&)> script;
    std::string idToken() const;  ///< of the player above, as the local sign-in service takes it
    Stage& stage() { return *stage_; }
    const std::vector<std::string>& unfinishedPurchases() const { return unfinished_; }

    std::string callStatic(std::string_view className, std::string_view method,
                           const std::vector<engine::HostArgument>& arguments) override;
    std::string callObject(std::string_view getter, std::string_view method,
                           const std::vector<engine::HostArgument>& arguments) override;
    void step(double realSeconds) override;

private:
    std::optional<std::string> record(const Call& call);  ///< and what the script answers
    void act(int action, int tag, const std::string& text);
    std::string answer(int action, const std::string& text);
    void reply(int tag, std::string_view value, int code);
    void support(const Call& call);
    void showInterstitial();
    void showRewardedVideo();

    void tellShop(const std::string& message) const;
    void loadPurchases();
    void savePurchases();
    void syncProducts();
    void purchase(const std::string& sku);
    void finish(const std::string& sku);
    std::vector<std::string> listedPurchases() const;
    bool lasts(const std::string& sku);  ///< bought once and for all

    std::unique_ptr<Stage> stage_;
    std::unique_ptr<Services> services_;
    std::string clipboard_;    // as the desktop knows it
    std::string supportName_;  // of the player who asks for help
    std::vector<Call> calls_;
    std::vector<std::string> owned_, unfinished_;  // for good; paid, but the game has not said that it delivered
    struct Finish {
        std::string sku;
        double left;  // seconds
    };
    std::vector<Finish> finishing_;
    bool purchasesLoaded_ = false, advertRuns_ = false;
};

}
