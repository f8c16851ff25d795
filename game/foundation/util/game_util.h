#pragma once
#include "game/foundation/setting_asset.h"
#include "game/prelude.h"

namespace engine {
class Animator;
}

namespace zr {

enum class PageNumber { None, P000, P001, P002 };
ENGINE_ENUM(PageNumber, None, P000, P001, P002)

/// Small helpers that every part of the game calls: time, texts, numbers, delayed calls, loading. The same scope holds
/// click binding ("touch_binding.h"), effects ("tween_effects.h"), particles ("particle_util.h") and advert checks
/// ("ad_checks.h").
namespace GameUtil {

// Time. Stamps come from the clock that the server corrects, in seconds since 1970 where nothing else is said.
int GetTimeStampL();
std::string GetTimeStamp();
double GetTimeStampMilliseconds();
int64_t GetLocalTimeNow();                            ///< the device's own clock
int64_t GetLocalSystemTimeNow();                      ///< the server's time as a clock on this wall would show it
double GetMonotonicMilliseconds();                    ///< steady and unscaled: for spans, never for dates
engine::Date Long2Time(int64_t time);                 ///< in UTC
std::string TimeStampToLocalTime(int64_t TimeStamp);  ///< "2026-01-31 18:00:00"

std::string CastTime2(int64_t sec);  ///< "01:02:05"; days are left out
/// "1d3h20m" with the words of the language; under a minute it is empty.
std::string CastTime(int64_t sec, const std::string& hourKey = "");

// Texts and numbers
std::string GetLocalText(const std::string& key);  ///< in the player's language; a missing key is logged and empty
bool IsChinese();                                  ///< the plain Chinese only, neither simplified nor traditional
std::string_view languageKey();                    ///< "english": names the language variant of a table

/// The entry of the player's language, or the English one.
template <class T>
const engine::OrderedMap<std::string, T>& Dic(
    const engine::OrderedMap<std::string, engine::OrderedMap<std::string, T>>& msData) {
    static const engine::OrderedMap<std::string, T> none;
    if (const auto* own = msData.find(languageKey())) return *own;
    const auto* english = msData.find("english");
    return english ? *english : none;
}

float floatParse(const std::string& inputString);  ///< 0 for an empty text; one that is no number throws
double doubleParse(const std::string& inputString);
std::string floatToString(float inputFloat);
/// What stands between the first `startstr` and the next `endstr`: the inside of "[1,2]". Empty when one is missing.
std::string MidStrEx(const std::string& sourse, const std::string& startstr, const std::string& endstr);
std::string GetPageName(PageNumber pageNumber);  ///< the page's scene

/// Folder and name of the picture that a coin reward has on this island.
std::pair<std::string, std::string> GetCoinReward(int island, int boostid);

// Screen and input
bool IsIpad();                                   ///< the screen is less wide than 16:9
float GetNotchScreenOffset();                    ///< 120 beside a notch
bool CanClick(const std::string& key, float t);  ///< false within `t` real seconds after the last true
float getAnimatorDurationByName(const Ref<engine::Animator>& target, const std::string& stateName);

/// Runs `action` once, after scaled seconds, never inside this call. To tie it to a view, give the result an owner:
/// `DelayCall(0.3f, […]).owner(this)`. Killing an id ends all that carry it; without one it gets a number.
engine::Sequence DelayCall(float time, Callback action, std::string id = "");

// Loading. A missing template or parent gives none.
ObjectRef InstantiateDump(const std::string& path, const ObjectRef& parent);
ObjectRef InstantiateDump(const std::string& path);  ///< at the scene's root, active as authored
/// At the place of `go`, below `parent` or beside `go`.
ObjectRef Clone(const ObjectRef& go, const ObjectRef& parent, bool active);
ObjectRef FindGameObject(const ObjectRef& parent, const std::string& name);
/// Of the children, or of everything below; never of the object itself.
void SetGameObjectLayer(const ObjectRef& transform, int layer, bool recursive);
/// Shows a picture of an atlas on the object. False when something is missing.
bool SetDynImage(const ObjectRef& go, const std::string& path, const std::string& spriteName, bool isPromise = false,
                 bool isSetNativeSize = false);

// What the running attempt at a level remembers
bool GetIsRetryLevel();  ///< it was played on after a fail, or begun again
void SetIsRetryLevel(bool value);
bool GetIsShowPopupFail();  ///< the fail popup with its offer was shown already
void SetIsShowPopupFail(bool value);

}

}
