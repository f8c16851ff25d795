#include <chrono>
#include <random>

#include "backstage/cipher.h"
#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "engine/draw/screen.h"
#include "engine/net/request.h"
#include "engine/ui/input.h"
#include "game/activities/activity_man.h"
#include "game/kitchen/board/map.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/retention/dailybonus/daily_bonus.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/services/account/network_manager.h"
#include "game/services/account/user_data_manager.h"
#include "game/services/service_setting_asset.h"
#include "game/services/time_setting_asset.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/hud/entrance_icon.h"
#include "game/ui/popup/popup_window_base.h"
#include "game/worldmap/page/main_scene.h"
#include "tests/playtest/command.h"
#include "tests/playtest/journey.h"
#include "tests/playtest/screen_check.h"
#include "tests/playtest/variants.h"
#include "tests/playtest/watch.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_account.h"
#include "tests/support/services/test_store.h"
#include "tests/support/test_player.h"

namespace playtest {

namespace {

using engine::Any;
using engine::concat;
using engine::Seconds;
using engine::Vec2;
using namespace zr;

/// Looks after what is bought for money. Whenever the game tells the billing service that a paid purchase is delivered,
/// its gems must have come in that same frame, and be on the disk; otherwise, none may come.
class Receipts {
public:
    void attend(const backstage::LocalHost& host) {  // after each start
        host_ = &host;
        gems_ = gems();
        givenUp_ = std::exchange(doubtful_, {});
    }
    void endFrame() { gems_ = gems(); }
    void comeToRest() const {
        for (const std::string& sku : host_->unfinishedPurchases()) ADD_FAILURE() << sku << " was paid, and never came";
    }
    int delivered() const { return delivered_; }

    /// The game tells the billing service that it need not report this purchase again. Answers whether it was paid.
    bool finish(const std::string& sku) {
        const int now = gems(), gained = now - std::exchange(gems_, now);
        const bool isPaid =
            std::ranges::count(host_->unfinishedPurchases(), sku) > 0 && deliveredBefore_.erase(sku) == 0;
        if (givenUp_.erase(sku) > 0 && isPaid && gained == 0) return true;
        delivered_ += isPaid;
        unconfirmed_.insert(sku);
        if (restored_.erase(sku) > 0 && !isPaid) return false;
        const std::optional<int> due = isPaid ? gemsOf(sku) : 0;
        if (due ? gained != *due : gained <= 0)
            ADD_FAILURE() << sku << (isPaid ? " was paid, " : " was not paid, ") << "and brought " << gained
                          << " gems in place of " << due.value_or(1);
        const auto* saved = engine::preferences().saved().find(concat("GameCoinActual", nameOf(CoinType::Diamond)));
        if (isPaid && gained > 0 && (!saved || *saved != engine::Preferences::Value(now)))
            ADD_FAILURE() << "the gems of " << sku << " are not on the disk";
        return isPaid;
    }
    /// The service never hears of it, and will report the purchase at the next start.
    void cutOff(const std::string& sku) { deliveredBefore_.insert(sku); }
    /// Bought again before a list has shown the first payment as finished, paid, but called a failure: if the game ends
    /// now, the next start's list may mean either payment. The game takes it for the first one, or goods could come twice.
    void hear(const std::string& message) {
        for (const std::string& sku : host_->unfinishedPurchases())
            if (message == "12110##@##400##@##" + sku && unconfirmed_.contains(sku)) doubtful_.insert(sku);
        if (!message.starts_with("12100")) return;
        for (auto* skus : {&unconfirmed_, &doubtful_})
            std::erase_if(*skus, [&](const std::string& sku) { return message.find(sku) == std::string::npos; });
    }
    /// What was bought once and for all comes again whenever its owner asks for it.
    void restore(const std::string& sku) {
        const auto* info = IapManager::GetSkuInfo(sku);
        if (info && info->skuType == IapManager::SkuType::NonConsumable) restored_.insert(sku);
    }

private:
    static int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }

    static int gemsOf(const StoreManager::Rewards& goods) {
        int gems = 0;
        for (const RewardData& good : goods)
            if (RewardType(good.config->type) == RewardType::DIAMOND) gems += good.count;
        return gems;
    }

    /// None: as many as the piggy bank held.
    static std::optional<int> gemsOf(const std::string& sku) {
        if (const auto offer = SpecialOfferMan::getInstance()->getSpecialOfferConfigWithIapid(sku))
            return gemsOf(offer->rewards);
        const auto store = StoreManager::getInstance();
        const auto product = store->GetProduct(sku);
        if (product->productType == STORE_TYPE_PIGGY_BANK) return std::nullopt;
        if (product->productType != STORE_TYPE_GEMS) return gemsOf(product->reward);
        const bool isFirst = store->storeSavedData.GetInfo(StorePageType::diamond, product->id)->buyCount == 1;
        return gemsOf(product->reward) + gemsOf(isFirst ? product->additionalAmountWhenFirstBuy : product->addreward);
    }

    const backstage::LocalHost* host_ = nullptr;
    int gems_ = 0, delivered_ = 0;
    std::set<std::string> deliveredBefore_, restored_, unconfirmed_, doubtful_, givenUp_;
};

class Monkey {
public:
    Monkey(const std::string& save, uint64_t seed)
        : chance_(seed),
          game_(kVariants[seed % std::size(kVariants)].of(
              {.attend = [this] { begin(); }, .lessons = true, .launched = false, .save = save, .seed = seed})),
          player_(game_) {}

    void play(Seconds time) {
        while (time_ < time && !testing::Test::HasFailure()) {
            act();
            watch_.look();
            if (game_.engine().app().hasQuit()) restart();
        }
        if (testing::Test::HasFailure()) tellWhatLedThere();
    }

    Any report() const {
        Any::Map seen;
        for (const auto& [name, count] : seen_) seen.set(name, count);
        return Any::Map{{"seconds", time_},
                        {"wins", player_.diary.wins},
                        {"purchases", receipts_.delivered()},
                        {"fingerprint", int64_t(fingerprint_)},
                        {"seen", seen}};
    }

private:
    struct Trick {
        int weight;
        void (Monkey::*play)();
    };

    backstage::ScriptedStage& stage() { return dynamic_cast<backstage::ScriptedStage&>(game_.host().stage()); }

    // Chance
    int below(int count) { return int(chance_() % uint64_t(count)); }
    bool oneIn(int count) { return below(count) == 0; }
    double upTo(double most) { return double(below(10'001)) / 10'000 * most; }
    Vec2 anywhere() { return {float(upTo(engine::screen().width)), float(upTo(engine::screen().height))}; }

    template <class... Parts>
    void tell(const Parts&... parts) const {
        const auto top = PopupWindow::PopupWindowBase::getTopWindow();
        engine::logInfo("MONKEY ", int(time_), " s, on ", TestGame::page(), " ", top ? top->Name() : "", ": ",
                        parts...);
    }

    void tellWhatLedThere() {
        constexpr size_t kLines = 60, kWidth = 200;
        std::vector<std::string> last;
        for (const engine::LogLine& line : std::views::reverse(game_.engine().log())) {
            if (line.text.starts_with("Remote SKU Info")) continue;  // the whole price list, after each question
            if (!last.empty() && last.back() == line.text.substr(0, kWidth)) continue;
            last.push_back(line.text.substr(0, kWidth));
            if (last.size() == kLines) break;
        }
        std::ranges::reverse(last);
        ADD_FAILURE() << describeScreen() << "\nwhat happened last:\n      " << engine::joinTexts(last, "\n      ");
    }

    void begin() {
        linesSeen_ = 0;
        game_.engine().onStep = [this] { endFrame(); };
        receipts_.attend(game_.host());
        coveredUntil_ = 0;
        isDying_ = false;
        letters_.clear();
        lastList_ = 0;
        game_.host().script = [this](const auto& call) { return hear(call); };
        game_.host().billingPost = [this](const std::string& message) { post(message); };
        changeServices();
    }

    std::optional<std::string> hear(const backstage::LocalHost::Call& call) {
        constexpr int kInterstitial = 31, kVideo = 51, kSignIn = 7550, kOtherSignIn = 21203;
        const int action = call.action();
        if (isDying_ && (call.method == "finishTransaction" || call.method == "syncIabInfo")) return "";
        if (call.method == "finishTransaction") {
            if (TestGame::isOpen("PopupFacebookLoad"))
                ADD_FAILURE() << call.text() << " came while the choice between two saves stood";
            if (!receipts_.finish(call.text()) || !oneIn(5)) return std::nullopt;
            receipts_.cutOff(call.text());
            game_.die();
            isDying_ = true;
            return "";
        }
        if (call.method == "purchaseItem") {
            ++requests_;
            std::erase_if(letters_, [&](const Letter& letter) {
                return letter.isCopy && letter.text.ends_with("##@##" + call.text());
            });
        }
        if (call.method == "purchaseItem" || action == kInterstitial || action == kVideo || action == kSignIn ||
            action == kOtherSignIn)
            coveredUntil_ = time_ + stage().delay;
        return std::nullopt;  // answers as always
    }

    /// The billing service's messages come late. Its lists keep their order, one for each question; its answers do not,
    /// and some come twice. A second copy does not outlive the next request for its product: nobody could tell it from
    /// the answer.
    void post(const std::string& message) {
        Seconds due = time_ + (oneIn(2) ? upTo(oneIn(5) ? 20 : 3) : 0);
        const bool isAnswer = message.starts_with(kAnswer);
        if (message.starts_with(kOwned)) receipts_.restore(message.substr(std::string_view(kOwned).size()));
        if (!isAnswer) due = lastList_ = std::max(due, lastList_);
        letters_.push_back({due, message});
        if (isAnswer && oneIn(4)) letters_.push_back({due + upTo(2), message, true});
    }
    void deliverLetters() {
        for (const Letter& letter : letters_) {
            if (letter.due > time_ || isDying_) continue;
            receipts_.hear(letter.text);
            TestStore::tell(letter.text);
        }
        std::erase_if(letters_, [this](const Letter& letter) { return letter.due <= time_; });
    }

    void endFrame() {
        time_ += 1.0 / 60;
        deliverLetters();
        receipts_.endFrame();
        const auto& log = game_.engine().log();
        for (; linesSeen_ < log.size(); ++linesSeen_) {
            const engine::LogLine line = log[linesSeen_];
            note(engine::replaceAll(line.text, engine::folders().persistent, "profile"));
            if (line.level != engine::LogLevel::Exception) continue;
            game_.engine().expectException(line.text);  // reported here, not again at the end
            ADD_FAILURE() << line.text << "\n" << line.stack;
        }
        const auto top = PopupWindow::PopupWindowBase::getTopWindow();
        if (const std::string name = top ? top->Name() : ""; name != lastSeen_ && !(lastSeen_ = name).empty())
            ++seen_[name];
    }

    /// Two runs that part anywhere end with different fingerprints.
    void note(std::string_view text) { fingerprint_ = engine::crc32(text, fingerprint_); }
    void noteBalances() {
        for (const CoinType type : {CoinType::Diamond, CoinType::CoinType1, CoinType::Power})
            note(concat(int(time_ * 60), " ", GameDataManager::GetCoinNumberActual(type)));
    }

    void act() {
        if (!TestGame::page().empty()) noteBalances();
        if (isDying_) return kill();
        if (time_ <= coveredUntil_) return waitForCard();
        static constexpr Trick kTricks[] = {
            {200, &Monkey::tapButton},     {200, &Monkey::tapArea},      {8, &Monkey::playLevel},
            {40, &Monkey::tapAnywhere},    {40, &Monkey::tapTwoAtOnce},  {40, &Monkey::drag},
            {40, &Monkey::back},           {60, &Monkey::playOn},        {60, &Monkey::cook},
            {20, &Monkey::rest},           {15, &Monkey::lookAway},      {6, &Monkey::setClock},
            {10, &Monkey::changeServices}, {5, &Monkey::kill},           {2, &Monkey::restart},
            {8, &Monkey::outliveEvent},    {2, &Monkey::haveAWrongDate}, {30, &Monkey::tapPriceTwice},
            {3, &Monkey::signIn},          {2, &Monkey::stayAway},       {3, &Monkey::haveAWrongClock}};
        int all = 0;
        for (const Trick& trick : kTricks) all += trick.weight;
        int drawn = below(all);
        const Trick* trick = kTricks;
        while ((drawn -= trick->weight) >= 0) ++trick;
        (this->*trick->play)();
        if (!oneIn(4)) game_.advance(upTo(oneIn(4) ? 3 : 0.7));
    }

    /// No finger reaches the game below an advert or a question of the phone.
    void waitForCard() {
        if (oneIn(10)) return kill();
        game_.advance(std::max(0.0, coveredUntil_ - time_) + 0.1);
    }

    // What a finger does
    void tapButton() {
        const auto buttons = buttonsInReach();
        if (buttons.empty()) return game_.advance(0.2);
        const auto& [button, place] = buttons[size_t(below(int(buttons.size())))];
        tell("taps ", button->path());
        game_.engine().tap(place);
    }
    /// Before the billing service's window comes over the game.
    void tapPriceTwice() {
        auto buttons = buttonsInReach();
        const auto isPrice = [](const auto& button) { return button.first->name().starts_with("buy"); };
        const bool sells = std::ranges::any_of(buttons, isPrice);
        std::erase_if(buttons, [&](auto& b) { return sells ? !isPrice(b) : b.first->name() != "storeBtn"; });
        if (buttons.empty()) return tapButton();
        const auto& [button, place] = buttons[size_t(below(int(buttons.size())))];
        tell("taps twice ", button->path());
        stage().delay = 1 + upTo(3);
        requests_ = 0;
        game_.engine().tap(place);
        game_.advance(0.15);
        game_.engine().tap(place);
        game_.advance(0.5);
        if (requests_ > 1) ADD_FAILURE() << "two quick taps on a price ask for " << requests_ << " purchases";
    }
    void tapAnywhere() {
        const Vec2 place = anywhere();
        tell("taps ", int(place.x), " ", int(place.y));
        game_.engine().tap(place);
    }
    void tapTwoAtOnce() {
        const auto buttons = buttonsInReach();
        const auto place = [&] {
            return buttons.empty() ? anywhere() : buttons[size_t(below(int(buttons.size())))].second;
        };
        const Vec2 first = place(), second = place();
        tell("taps ", int(first.x), " ", int(first.y), " and ", int(second.x), " ", int(second.y), " at once");
        engine::input().press(0, first);
        engine::input().press(1, second);
        game_.step();
        engine::input().release(0);
        engine::input().release(1);
        game_.step();
    }
    void drag() {
        const Vec2 from = anywhere(), to = anywhere();
        tell("drags ", int(from.x), " ", int(from.y), " to ", int(to.x), " ", int(to.y));
        game_.engine().drag(from, to, 1 + below(20));
    }
    void back() {
        tell("goes back");
        game_.back();
    }

    /// A player with patience waits for the billing service, whose notices would come between two taps.
    void hearAll() {
        for (int quiet = 0; quiet < 3;) {
            game_.advance(0.1);
            quiet = letters_.empty() && time_ > coveredUntil_ ? quiet + 1 : 0;
        }
    }

    // What a player does
    void playOn() {
        if (TestGame::page().empty()) return;
        hearAll();
        if (isDying_) return;
        tell("plays on");
        stage().delay = 0;
        player_.takeOver();
        for (int i = below(20); i >= 0 && !game_.engine().app().hasQuit(); --i) player_.act();
    }
    /// Whatever has happened, somebody with patience can still play on.
    void playLevel() {
        if (TestPlayer::isAtTheEnd()) return;
        hearAll();
        if (isDying_) return;
        tell("plays a level");
        stage().delay = 0;
        player_.takeOver();
        const auto played = [this] { return player_.diary.wins + player_.diary.losses; };
        player_.playUntil([&, before = played()] { return played() > before || TestPlayer::isAtTheEnd(); });
    }
    static bool mayCook() { return TestGame::isIdle() && TestLevel::isPlaying(); }
    void tapArea() {
        if (!mayCook() || TestLevel::fsm().map->areas.empty()) return tapButton();
        const auto& areas = TestLevel::fsm().map->areas;
        const int id = areas[size_t(below(int(areas.size())))]->getAreaId();
        tell("taps the area ", id);
        TestLevel(game_).tapArea(id);
    }
    void cook() {
        if (!mayCook()) return;
        tell("cooks");
        const Seconds end = time_ + upTo(oneIn(3) ? 300 : 20);
        TestLevel(game_).cookUntil([&] { return time_ >= end || PopupWindow::PopupWindowBase::getTopWindow(); }, 0.5);
    }
    void rest() {
        if (TestGame::page().empty()) return;
        tell("rests");
        watch_.comeToRest(game_);
        hearAll();
        if (!isDying_ && TestGame::isIdle() && !GuiderMan::isScreenDark()) receipts_.comeToRest();
    }

    // What happens to a phone
    void lookAway() {
        const Seconds away = oneIn(3) ? upTo(3 * 3600) : upTo(20);
        const bool isHidden = oneIn(2);
        tell("looks away for ", int(away), " s", isHidden ? ", the game is hidden" : "");
        engine::App& app = game_.engine().app();
        isHidden ? app.setPaused(true) : app.setFocus(false);
        if (isHidden) game_.step(away);
        isHidden ? app.setPaused(false) : app.setFocus(true);
        if (isHidden) saved_ = watch_;
    }
    void setClock() {
        const int64_t hours = oneIn(3) ? below(24 * 8) : below(12);
        const int64_t change = (oneIn(3) ? -1 : 1) * (hours * 3600 + below(3600));
        tell("sets the clock by ", change, " s");
        hasSetClock_ = true;
        engine::clock().utcMilliseconds += 1000 * change;
    }
    /// Only the device's date is wrong, and the services' own one comes while the game already starts. That must not
    /// cut short what lasts for a time. Whoever turns the clock to and fro has no such claim.
    void haveAWrongClock() {
        if (hasSetClock_ || !TimeSettingAsset::Instance()->IsFetchedServerTime() || TestGame::page().empty()) return;
        const int hours = (oneIn(2) ? -1 : 1) * (1 + below(48));
        const std::map<std::string, int64_t> before = unlimitedTimes();
        const int64_t begin = GameUtil::GetTimeStampL();
        tell("starts again with a clock that is ", hours, " hours ahead");
        const auto moveClock = [](int64_t seconds) {
            engine::clock().utcMilliseconds += 1000 * seconds;
            backstage::LocalHost::serversAhead -= seconds;
        };
        moveClock(hours * 3600);
        staysOnline_ = true;
        comeBack();
        staysOnline_ = false;
        moveClock(-hours * 3600);  // or what an offline start grants would end by yet another date
        if (isDying_) return;
        std::map<std::string, int64_t> now = unlimitedTimes();
        const int64_t passed = std::max<int64_t>(GameUtil::GetTimeStampL() - begin, 0);
        for (const auto& [what, seconds] : before)
            if (const int64_t due = seconds - passed - 5; now[what] < due)
                ADD_FAILURE() << "unlimited " << what << " lasts for " << now[what] << " s in place of " << due;
    }
    static std::map<std::string, int64_t> unlimitedTimes() {
        std::map<std::string, int64_t> left;
        for (const auto& [boost, time] : storage().unlimitBoostData)
            left[nameOf(boost)] = std::max<int64_t>(time.end - GameUtil::GetTimeStampL(), 0) + time.waiting2time;
        const auto energy = EnergyMan::getInstance();
        energy->CheckPowerState();
        if (!energy->isUnlimitedEnergy()) return left;
        const std::vector<std::string> countdown = engine::split(energy->autoAddEnergy(), ":");
        if (countdown.size() == 2)
            left["energy"] = engine::parseInt(countdown[0]) * 60 + engine::parseInt(countdown[1]);
        return left;
    }
    /// The same player has another phone with a save of its own, and now signs in on this one. What is paid for while the
    /// choice between the two saves stands must come to the chosen one.
    void signIn() {
        if (!isOnline_ || ZRAuthSystem::getInstance()->IsLogin()) return tapButton();
        hearAll();
        if (isDying_ || TestGame::page() != "Main" || !TestGame::isIdle() || GuiderMan::isScreenDark()) return;
        tell("signs in, and has another phone");
        TestAccount account(game_);
        account.closePopups();
        for (Seconds quiet = 0; quiet < 3; quiet += 0.5) {  // an arrival may open its next popup
            game_.advance(0.5);
            const auto map = MainScene::current();
            const bool isFree = map && map->isChainFinished() && TestGame::isIdle() && !GuiderMan::isScreenDark();
            if (!isFree || PopupWindow::PopupWindowBase::getTopWindow()) return;
        }
        if (ZRAuthSystem::getInstance()->IsLogin()) return;  // by an answer that came meanwhile
        if (const auto settings = engine::find("settingBtn"); !settings || !settings->isActive()) return;
        uploadFromOtherPhone();
        stage().saysYes = true;
        stage().delay = 0;
        account.signIn();
        if (!TestGame::isOpen("PopupFacebookLoad")) return;
        game_.host().completePayment(oneIn(2) ? "com.copperladle.gems2" : "com.copperladle.pack1");
        game_.advance(upTo(5));
        if (oneIn(4)) return kill();
        account.choose(oneIn(2) ? "here" : "online");
        for (int looks = 0; looks < 40 && !TestGame::isIdle(); ++looks) game_.advance(0.5);
        watch_ = saved_ = {};  // the other save may be behind
    }
    static void uploadFromOtherPhone() {
        const auto settings = ServiceSettingAsset::Instance();
        const std::string save = UserDataManager::EncryptData(UserDataManager::getInstance()->GetUserData(false));
        const Any::Map request{{"player_id", "local-player"},
                               {"platform", int(ZRAuthLoginPlatform::FaceBook)},
                               {"game_id", UserDataManager::game_id},
                               {"progress", save},
                               {"update_time", GameUtil::GetTimeStampL() - 60}};
        engine::send({.url = settings->gameCentreUrl + "/saveprogress",
                      .method = "POST",
                      .body = backstage::encipher(engine::writeJson(request), settings->Akey, settings->Aiv)})
            .wait(10);
    }
    /// Whoever was away for more than a week is welcomed with a gift, on this very visit.
    void stayAway() {
        const int days = 9 + below(20);
        tell("stays away for ", days, " days");
        if (TestGame::page().empty()) return;
        const int today = Util::getDayByTs2(engine::clock().utcSeconds() + backstage::LocalHost::serversAhead) + days;
        const bool isDue =
            storage().lastLoginDay > 0 && today - storage().lastLoginDay > 8 && LevelHelper::isLevelPass("5051");
        const int before = seen_["PopupWelcomeBack"];
        comeBackAfter(days * 24);
        for (int i = 0; i < 40 && isDue && !isDying_ && seen_["PopupWelcomeBack"] == before; ++i) player_.act();
        if (isDue && !isDying_ && seen_["PopupWelcomeBack"] == before)
            ADD_FAILURE() << "no gift for who was away for " << days << " days";
    }
    /// An event ends while its popup is open, or whatever else is.
    void outliveEvent() {
        hearAll();  // or the clock would pass what is only some seconds late
        if (isDying_) return;
        const auto hud = *CommonUI::Instance;
        const auto running = ActivityMan::getInstance()->getOpenActivitys();
        if (!hud || running.empty()) return tapButton();
        const IActivity& event = *running[size_t(below(int(running.size())))];
        const Ref<EntranceIcon> icons[] = {hud->activityControl, hud->marathonEntranceController,
                                           hud->boostsWinEntranceController};
        if (const auto& icon = icons[below(3)]; icon && icon->object()->isActive()) {
            game_.engine().tap(icon->object());
            game_.advance(upTo(5));
        }
        tell("looks on while the event ", event.getStorageKey(), " ends");
        engine::clock().advance(double(event.getLeftTime()));
        game_.advance(2);
    }
    /// For one visit the phone shows a date that is weeks ahead. That must cost no more than a day.
    void haveAWrongDate() {
        const int days = (oneIn(3) ? -1 : 1) * (10 + below(50));
        hasSetClock_ = true;
        tell("comes with a date that is ", days, " days ahead");
        comeBackAfter(days * 24);
        playOn();
        tell("comes with the right date");
        comeBackAfter(-days * 24);
        comeBackAfter(25);
        if (const std::string daily = findMissingDaily(); !daily.empty())
            ADD_FAILURE() << daily << " did not come back within a day of a visit with a wrong date";
    }
    void comeBackAfter(int hours) {
        engine::clock().utcMilliseconds += int64_t(hours) * 3600 * 1000;  // also for the server, which starts with it
        comeBack();
    }
    void comeBack() {
        game_.restart();
        saved_ = watch_;
        for (int looks = 0; looks < 40 && TestGame::page().empty(); ++looks) game_.advance(0.5);
        game_.advance(2);
    }
    /// What was taken on this very date, while the clock was ahead, is not missing.
    static std::string findMissingDaily() {
        constexpr int64_t kDay = 24 * 3600;
        const int64_t now = GameUtil::GetTimeStampL();
        const auto isToday = [](int64_t localTime) {
            return localTime / kDay == GameUtil::GetLocalSystemTimeNow() / kDay;
        };
        const int today = Util::getDayByTs2(now);
        if (DailyBonus::lastClaimDay() >= today && storage().lastClaimDailyBonusDay != today) return "the login bonus";
        if (NewDailyTaskMan::getInstance()->IsUnlock() && std::abs(now - storage().task.refresh) > kDay / 2)
            return "the daily tasks";
        if (std::abs(storage().adResetTime - now) > kDay) return "the free videos";
        const TurnTableSaveData& wheel = StorageMan::getInstance()->getTurnTableData();
        return wheel.isFreeUse && !isToday(wheel.refreshtime) ? "the free spin" : "";
    }
    void changeServices() {
        isOnline_ = staysOnline_ || !oneIn(3);
        stage().watches = !oneIn(4);
        stage().saysYes = !oneIn(4);
        stage().delay = oneIn(2) ? 0 : upTo(4);
        game_.host().advertsReady = !oneIn(4);
        game_.host().purchaseResult = oneIn(4) ? 100 * (2 + below(3)) : 0;
        game_.host().takesEveryPayment = game_.host().purchaseResult == 400 && oneIn(2);
        game_.host().finishTime = oneIn(2) ? upTo(2) : 0;
        engine::device().reachability =
            isOnline_ ? engine::Reachability::ReachableViaLocalAreaNetwork : engine::Reachability::NotReachable;
        engine::web().script = isOnline_ ? nullptr : std::function([](const engine::WebQuery&) {
            return engine::Web::Scripted{.answer = {.networkError = true, .error = "offline"}};
        });
        tell(isOnline_ ? "is online" : "is offline", ", purchases ",
             stage().saysYes ? "are confirmed" : "are cancelled", " after ", stage().delay, " s");
    }
    void kill() {
        tell("kills the game");
        game_.kill();
        watch_ = saved_;
    }
    void restart() {
        tell("quits and starts again");
        game_.restart();
        saved_ = watch_;
    }

    std::mt19937_64 chance_;
    Watch watch_, saved_;  // `saved_`: as of the last moment when the game had to write all down
    Receipts receipts_;
    Seconds time_ = 0, coveredUntil_ = 0;
    bool isDying_ = false, isOnline_ = true, staysOnline_ = false, hasSetClock_ = false;
    static constexpr const char* kAnswer = "12110";  // to a purchase; all other messages are lists
    static constexpr const char* kOwned = "12110##@##1##@##";
    struct Letter {
        Seconds due;
        std::string text;
        bool isCopy = false;
    };
    std::vector<Letter> letters_;  // from the billing service
    Seconds lastList_ = 0;
    int requests_ = 0;
    size_t linesSeen_ = 0;
    std::string lastSeen_;
    std::map<std::string, int> seen_;  // popups, and how often
    uint32_t fingerprint_ = 0;
    TestGame game_;
    TestPlayer player_;
};

/// The slots that `wholeJourney` has kept a save of.
std::vector<int> slotsIn(const std::string& folder) {
    std::set<int> slots;
    for (const std::string& file : engine::files::list(folder, true))
        slots.insert(engine::parseInt(engine::split(file.substr(folder.size() + 1), "/")[0]));
    return {slots.begin(), slots.end()};
}

}

int monkey(const std::vector<std::string>& words) {
    const Arguments arguments(words, {"--runs", "--minutes", "--saves", "--slot"});
    if (!arguments.plain().empty()) throw std::runtime_error("monkey takes only switches");
    const auto runs = size_t(arguments.number("--runs", 48));
    const int minutes = int(arguments.number("--minutes", 10));
    const uint64_t seed = arguments.seed();

    const TestFolder own;
    const std::string given = arguments.text("--saves"), folder = given.empty() ? own : given;
    if (slotsIn(folder).empty())
        if (const auto outcomes = runJobs({wholeJourney(folder, 1)}); !outcomes[0].failures.empty()) return 1;
    const std::vector<int> slots = slotsIn(folder);

    std::vector<Job> jobs;
    for (size_t run = 0; run < runs; ++run) {
        const size_t point = runs < slots.size() ? run * slots.size() / runs : run % slots.size();
        const int slot = int(arguments.number("--slot", slots[point]));
        std::string repeat = concat("monkey --runs 1 --minutes ", minutes, " --slot ", slot, " --seed ", seed + run);
        if (!given.empty()) repeat += " --saves " + folder;
        jobs.push_back({repeat, [=] {
                            Monkey monkey(concat(folder, "/", slot), seed + run);
                            monkey.play(minutes * 60);
                            return monkey.report();
                        }});
    }

    const auto begin = std::chrono::steady_clock::now();
    const std::vector<Outcome> outcomes = runJobs(jobs);
    const std::chrono::duration<double> realTime = std::chrono::steady_clock::now() - begin;
    double gameTime = 0;
    int wins = 0, purchases = 0;
    std::map<std::string, int> seen;
    for (size_t run = 0; run < outcomes.size(); ++run) {
        const Outcome& outcome = outcomes[run];
        if (outcome.result.isNone()) continue;
        std::printf("%s: fingerprint %08llx\n", jobs[run].repeat.c_str(),
                    static_cast<unsigned long long>(outcome.result["fingerprint"].get<int64_t>()));
        gameTime += outcome.result["seconds"].get<double>();
        wins += outcome.result["wins"].get<int>();
        purchases += outcome.result["purchases"].get<int>();
        for (const auto& [name, count] : outcome.result["seen"].map()) seen[name] += count.get<int>();
    }
    for (const auto& [name, count] : seen) std::printf("%6d %s\n", count, name.c_str());
    return conclude(
        concat(gameTime / 3600, " hours from ", slots.size(), " saves at ", int(gameTime / realTime.count()),
               " times real time, ", wins, " wins, ", purchases, " purchases"),
        outcomes);
}

}
