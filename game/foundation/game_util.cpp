/*
 * Offers the rest of the game small helpers: clock readings and time texts, localized strings,
 * parsing, screen shape, and the loading, copying and dressing of scene objects. Nearly all of
 * them stand alone and need no order of calls. State that outlives a call is limited to the last
 * accepted click per key, the two flags of the current attempt, and tables built at first use.
 * Lookups that find nothing answer with null, an empty string or a default, so a caller has to
 * test the result.
 */
#include "game/foundation/game_util.h"

#include "engine/draw/screen.h"
#include "engine/motion/animator.h"
#include "engine/ui/graphic.h"
#include "game/config/rewards.h"
#include "game/config/tables/general.h"
#include "game/foundation/extensions.h"
#include "game/services/bm_utils.h"
#include "game/services/date_time.h"
#include "game/ui/dynamic_texture_holder.h"

namespace zr {

using ObjectRef = const engine::Ref<engine::Object>&;

namespace {

/// Milliseconds of the server's clock. Whoever asks for it makes sure that analytics count the time of play.
double now() {
    BMUtils::getInstance();
    return TAMSOR::Time::DateTime::NowTotalMilliseconds();
}

// Keeps the low 32 bits and widens them again with their sign: 2147483647 comes back unchanged,
// 2147483648 comes back as -2147483648.
int64_t cutTo32Bits(int64_t seconds) { return int32_t(seconds); }

}

int GameUtil::GetTimeStampL() { return engine::toInt(now() / 1000); }
std::string GameUtil::GetTimeStamp() { return engine::toText(GetTimeStampL()); }
double GameUtil::GetTimeStampMilliseconds() { return now(); }
// Takes the engine clock's UTC seconds as they are; no zone offset is added, unlike in
// `GetLocalSystemTimeNow`.
int64_t GameUtil::GetLocalTimeNow() { return cutTo32Bits(engine::clock().utcSeconds()); }
int64_t GameUtil::GetLocalSystemTimeNow() {
    const auto utc = int64_t(TAMSOR::Time::DateTime::NowTotalSeconds());
    // The offset is asked for this very moment and added before the cut, so the 32-bit limit
    // applies to the shifted value.
    return cutTo32Bits(utc + engine::clock().offset(utc));
}
double GameUtil::GetMonotonicMilliseconds() { return double(engine::clock().monotonicMilliseconds); }

engine::Date GameUtil::Long2Time(int64_t time) { return engine::dateOf(time); }
std::string GameUtil::TimeStampToLocalTime(int64_t TimeStamp) {
    return engine::formatDate(engine::dateOf(TimeStamp + engine::clock().offset(0)), "yyyy-MM-dd HH:mm:ss");
}

// Whole days are dropped first, so the hours stay below 24: 90061 seconds leave 3661 and read
// 01:01:01.
std::string GameUtil::CastTime2(int64_t sec) {
    sec %= 86400;
    return engine::format("{0:D2}:{1:D2}:{2:D2}", sec / 3600, sec / 60 % 60, sec % 60);
}

// Builds the text from days, hours and minutes and leaves out a part that is zero. 93780 seconds
// give 1 day, 2 hours and 3 minutes. Seconds are not shown, so anything from 0 to 59 gives an
// empty text. An empty `hourKey` selects the default word for hours.
std::string GameUtil::CastTime(int64_t sec, const std::string& hourKey) {
    std::string text;
    auto part = [&](int64_t count, const std::string& word) {
        if (count != 0) text += engine::toText(count) + Extensions::GetLocalizationStr(word);
    };
    part(sec / 86400, "UI_time_day_desc");
    part(sec % 86400 / 3600, hourKey.empty() ? "UI_time_h" : hourKey);
    part(sec % 3600 / 60, "UI_time_minute_desc");
    return text;
}

// A key without a row is logged as an error and gives an empty string, so the caller goes on.
std::string GameUtil::GetLocalText(const std::string& key) {
    if (const auto* row = LocaleTemplateByte::Tem({key})) return Extensions::DealString(row->text);
    engine::logError("需要解决的配置表错误Key: ", key);
    return "";
}

bool GameUtil::IsChinese() {
    const auto settings = SettingReader::ScriptableObject();
    return settings && settings->Language == engine::SystemLanguage::Chinese;
}

// The view points into a table that is built once and never changed, or at a literal, so it stays
// valid after the call. Missing settings or an unlisted language give "english".
std::string_view GameUtil::languageKey() {
    static const auto keys = [] {
        std::unordered_map<int, std::string> all;
        for (const auto& [name, value] : enumNames(static_cast<const engine::SystemLanguage*>(nullptr)).items)
            all[value] = engine::lower(name);
        return all;
    }();
    const auto settings = SettingReader::ScriptableObject();
    const auto key = settings ? keys.find(int(settings->Language)) : keys.end();
    return key == keys.end() ? std::string_view("english") : key->second;
}

// Empty text counts as 0 and never reaches the parser; `doubleParse` keeps the same rule.
float GameUtil::floatParse(const std::string& inputString) {
    return inputString.empty() ? 0 : engine::parseFloat(inputString);
}
double GameUtil::doubleParse(const std::string& inputString) {
    return inputString.empty() ? 0 : engine::parseDouble(inputString);
}
std::string GameUtil::floatToString(float inputFloat) { return engine::toText(inputFloat); }

std::string GameUtil::MidStrEx(const std::string& sourse, const std::string& startstr, const std::string& endstr) {
    const size_t start = sourse.find(startstr);
    if (start == sourse.npos) return "";
    // The end mark is sought only behind the start mark, so both may be the same: "|x|" with "|"
    // twice gives "x". If either mark is absent, the result is empty.
    const size_t from = start + startstr.size(), end = sourse.find(endstr, from);
    return end == sourse.npos ? "" : sourse.substr(from, end - from);
}

std::string GameUtil::GetPageName(PageNumber pageNumber) {
    switch (pageNumber) {
        case PageNumber::P000: return "Main";
        case PageNumber::P001: return "P001_Chef";
        case PageNumber::P002: return "P002_ChooseWorld";
        default: return "";
    }
}

// Judges by shape alone: an aspect of 1.33 passes, one of 1.78 does not.
bool GameUtil::IsIpad() { return engine::screen().aspect() < 1.6777778f; }

float GameUtil::GetNotchScreenOffset() {
    const auto [low, high] = std::minmax(float(engine::screen().width), float(engine::screen().height));
    return high / low > 1.8277777f ? 120 : 0;
}

bool GameUtil::CanClick(const std::string& key, float t) {
    static engine::Static<std::unordered_map<std::string, double>> lastTime;
    const double now = engine::clock().realSeconds;
    const auto [last, first] = lastTime->try_emplace(key, now);
    // A refused click leaves the stored time alone, so rapid tapping does not lengthen the wait.
    if (!first && !(double(t) < now - last->second)) return false;
    last->second = now;
    return true;
}

float GameUtil::getAnimatorDurationByName(const engine::Ref<engine::Animator>& target, const std::string& stateName) {
    return target->clipLength(stateName);
}

engine::Sequence GameUtil::DelayCall(float time, std::function<void()> action, std::string id) {
    if (id.empty())
        id = engine::toText(engine::decoration().range(100000, 999999));  // play's own chance stays as it is
    engine::Sequence sequence;
    // An empty `action` is allowed; the sequence is then just the wait.
    sequence.interval(time).call([action = std::move(action)] {
        if (action) action();
    });
    sequence.id(std::move(id));
    return sequence;
}

// Without a parent nothing is loaded. The copy is switched on here, whatever the template's own
// state; the overload without a parent leaves that state alone.
engine::Ref<engine::Object> GameUtil::InstantiateDump(const std::string& path, ObjectRef parent) {
    if (!parent) return nullptr;
    const auto prefab = ResourcesManager::TryLoad<engine::Template>(path);
    if (!prefab) return nullptr;
    const auto copy = engine::instantiate(prefab, parent);
    copy->setActive(true);
    return copy;
}

engine::Ref<engine::Object> GameUtil::InstantiateDump(const std::string& path) {
    const auto prefab = ResourcesManager::TryLoad<engine::Template>(path);
    return prefab ? engine::instantiate(prefab) : nullptr;
}

// Takes position and rotation from the source, and its parent too when none is given. `go` itself
// must not be null.
engine::Ref<engine::Object> GameUtil::Clone(ObjectRef go, ObjectRef parent, bool active) {
    const auto copy = engine::instantiateAt(go, go->position(), go->rotation(), parent ? parent : go->parent());
    copy->setActive(active);
    return copy;
}

engine::Ref<engine::Object> GameUtil::FindGameObject(ObjectRef parent, const std::string& name) {
    return parent ? parent->findDeep(name) : nullptr;
}

// Changes what lies below `transform` but not `transform` itself; without `recursive` it stops at
// the direct children.
void GameUtil::SetGameObjectLayer(ObjectRef transform, int layer, bool recursive) {
    for (ObjectRef child : transform->children()) {
        child->setLayer(layer);
        if (recursive) SetGameObjectLayer(child, layer, true);
    }
}

bool GameUtil::SetDynImage(ObjectRef go, const std::string& path, const std::string& spriteName, bool,
                           bool isSetNativeSize) {
    using namespace TSLibraryVestaDynamicTexture;
    if (!go || path.empty() || spriteName.empty()) return false;
    // The holder is added before the atlas is loaded, so it stays on the object even when loading
    // fails and false is returned.
    const auto holder = go->getOrAdd<DynamicTextureHolder>();
    const auto atlas = ResourcesManager::TryLoad<DynamicTexture>(path);
    if (!atlas) return false;
    holder->dynamicTextureAsset(atlas);
    holder->spriteName(spriteName);
    if (const auto image = isSetNativeSize ? go->get<engine::Image>() : nullptr) image->setNativeSize();
    return true;
}

// Returns the path first and the image name second, each with "{0}" replaced by the island:
// "a_{0}" for island 3 becomes "a_3".
std::pair<std::string, std::string> GameUtil::GetCoinReward(int island, int boostid) {
    const RewardCfg reward(engine::toText(boostid));
    auto ofIsland = [&](const std::string& text) { return engine::replaceAll(text, "{0}", engine::toText(island)); };
    return {ofIsland(reward.imagePath), ofIsland(reward.image)};
}

namespace {
// One copy serves the whole game. Both flags start false and keep their last value until a setter
// changes them.
struct Attempt {
    bool isRetryLevel = false, isShowPopupFail = false;
};
engine::Static<Attempt> attempt;
}

bool GameUtil::GetIsRetryLevel() { return attempt->isRetryLevel; }
void GameUtil::SetIsRetryLevel(bool value) { attempt->isRetryLevel = value; }
bool GameUtil::GetIsShowPopupFail() { return attempt->isShowPopupFail; }
void GameUtil::SetIsShowPopupFail(bool value) { attempt->isShowPopupFail = value; }

const std::vector<std::string>& GameSettingUtil::iconListNames() {
    static const std::vector<std::string> names{"privacy", "rateus", "contactus", "userterms"};
    return names;
}

}
