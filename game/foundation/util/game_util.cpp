/*
 * General helpers for language, number parsing, screen shape, click throttling, delayed calls and
 * object trees, plus two flags about the current attempt at a level. Most calls depend on their
 * arguments and the engine alone. State is kept in three places: the table of language names,
 * built at the first use, the time of the last accepted click per key, and the two flags, which
 * change only through their setters.
 */
#include "game/foundation/util/game_util.h"

#include "engine/draw/screen.h"
#include "engine/motion/animator.h"
#include "game/shell/container/safe_area_ugui.h"

namespace zr {

bool GameUtil::IsChinese() {
    const auto settings = SettingReader::ScriptableObject();
    return settings && settings->Language == engine::SystemLanguage::Chinese;
}

std::string_view GameUtil::languageKey() {
    // Built once and kept, because the returned views point into its strings. It maps the number
    // of a language to its name in small letters.
    static const auto keys = [] {
        std::unordered_map<int, std::string> all;
        for (const auto& [name, value] : engine::enumNames<engine::SystemLanguage>().items)
            all[value] = engine::lower(name);
        return all;
    }();
    const auto settings = SettingReader::ScriptableObject();
    // Missing settings are treated like an unknown language, and both end at "english".
    const auto key = settings ? keys.find(int(settings->Language)) : keys.end();
    return key == keys.end() ? std::string_view("english") : key->second;
}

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
    // The search for the end begins behind the start mark, so both marks may be the same: "|a|"
    // gives "a". In "[1,2]" `from` is 1 and `end` is 4, which leaves the three characters "1,2".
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

// An aspect of 1.6 answers true, one of 1.7 already false.
bool GameUtil::IsIpad() { return engine::screen().aspect() < 1.6777778f; }

float GameUtil::GetNotchScreenOffset() { return SafeAreaUGUI::IsIphoneXSeries() ? 120 : 0; }

bool GameUtil::CanClick(const std::string& key, float t) {
    static engine::Static<std::unordered_map<std::string, double>> lastTime;
    const double now = engine::clock().realSeconds;
    const auto [last, first] = lastTime->try_emplace(key, now);
    // The span must be longer than `t`: with 0.5 and a last click at 10.0, a call at 10.5 is
    // refused and one at 10.6 passes. A refused call leaves the stamp alone, so tapping on does
    // not prolong the wait. The first call for a key passes whatever `t` is.
    if (!first && !(double(t) < now - last->second)) return false;
    last->second = now;
    return true;
}

float GameUtil::getAnimatorDurationByName(const Ref<engine::Animator>& target, const std::string& stateName) {
    return target->clipLength(stateName);
}

engine::Sequence GameUtil::DelayCall(float time, Callback action, std::string id) {
    if (id.empty())
        id = engine::toText(engine::decoration().range(100000, 999999));  // play's own chance stays as it is
    engine::Sequence sequence;
    sequence.interval(time).call([action = std::move(action)] {
        // An empty action is allowed; the sequence then just lets the time pass.
        if (action) action();
    });
    sequence.id(std::move(id));
    return sequence;
}

ObjectRef GameUtil::Clone(const ObjectRef& go, const ObjectRef& parent, bool active) {
    // Takes over place and rotation but writes no scale, unlike Extensions::Clone. `go` must
    // exist, while a null `parent` is replaced by the parent of `go`.
    const auto copy = engine::instantiateAt(go, go->position(), go->rotation(), parent ? parent : go->parent());
    copy->setActive(active);
    return copy;
}

ObjectRef GameUtil::FindGameObject(const ObjectRef& parent, const std::string& name) {
    return parent ? parent->findDeep(name) : nullptr;
}

void GameUtil::SetGameObjectLayer(const ObjectRef& transform, int layer, bool recursive) {
    // Each level writes its children and not itself, which is why the object first passed in keeps
    // its layer.
    for (const ObjectRef& child : transform->children()) {
        child->setLayer(layer);
        if (recursive) SetGameObjectLayer(child, layer, true);
    }
}

namespace {
struct Attempt {
    bool isRetryLevel = false, isShowPopupFail = false;
};
engine::Static<Attempt> attempt;
}

bool GameUtil::GetIsRetryLevel() { return attempt->isRetryLevel; }
void GameUtil::SetIsRetryLevel(bool value) { attempt->isRetryLevel = value; }
bool GameUtil::GetIsShowPopupFail() { return attempt->isShowPopupFail; }
void GameUtil::SetIsShowPopupFail(bool value) { attempt->isShowPopupFail = value; }

}
