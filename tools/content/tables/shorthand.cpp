#include "tools/content/tables/shorthand.h"

#include "engine/data/json.h"
#include "game/config/level_config.h"
#include "game/tutorials/fte_config.h"

namespace content {

namespace {

using engine::Any;
using engine::concat;
using Expand = Any (*)(const Any&);

template <class E>
Any numberOf(const Any& value) {
    if (!value.isText()) return value;
    const engine::EnumNames& names = engine::enumNames<E>();
    if (const auto number = names.valueOf(value.get<std::string>())) return *number;
    std::vector<std::string> known;
    for (const auto& item : names.items) known.emplace_back(item.name);
    throw engine::DataError(concat(engine::writeJson(value), " is none of ", engine::joinTexts(known, ", ")));
}

template <Expand expand>
Any each(const Any& values) {
    if (!values.isList()) return values;
    Any::List expanded;
    for (const Any& value : values.list()) expanded.push_back(expand(value));
    return expanded;
}

struct Member {
    std::string_view name;
    Expand expand;
};

/// The written members over the usual ones, each in its long form. What is no object stays, for the checks to judge.
Any record(const Any& written, Any::Map usual, std::initializer_list<Member> members) {
    if (!written.isMap()) return written;
    for (const auto& [name, value] : written.map()) usual.set(name, value);
    for (const Member& member : members)
        if (const Any* value = usual.find(member.name)) usual.set(std::string(member.name), member.expand(*value));
    return usual;
}

/// Customers are written as [[seconds, food, food …], …]; the game reads {"1":{"time":…,"foods":[…]},"2":…}.
Any timeline(const Any& customers) {
    if (!customers.isList()) return customers;
    Any::Map arrivals;
    for (const Any& customer : customers.list()) {
        const Any::List& parts = customer.list();
        if (parts.size() < 2) throw engine::DataError("a customer needs a time and a food");
        const Any::List foods(parts.begin() + 1, parts.end());
        arrivals.set(engine::toText(arrivals.size() + 1), Any::Map{{"time", parts[0]}, {"foods", foods}});
    }
    return arrivals;
}

// Lessons

constexpr int kAny = -1;

Any lessonLevels(const Any& written) {
    return record(written,
                  {{"originMapId", kAny},
                   {"mapId", kAny},
                   {"levelId", kAny},
                   {"levelIdCompareType", 0},
                   {"timeout", kAny},
                   {"levelPassType", kAny},
                   {"levelFailType", kAny},
                   {"gvID", 0},
                   {"gvGroups", Any::List()}},
                  {{"levelPassType", numberOf<zr::ELevelPassType>}, {"levelFailType", numberOf<zr::ELevelFailedType>}});
}

Any event(const Any& written) {
    return record(written, {{"type", 0}, {"param1", kAny}, {"param2", kAny}}, {{"type", numberOf<zr::FTEEventType>}});
}

Any target(const Any& written) {
    return record(written, {{"type", 0}, {"param1", kAny}}, {{"type", numberOf<zr::FTEEventType>}});
}

Any display(const Any& written) {
    return record(written, {}, {{"type", numberOf<zr::FTEStepDisplayType>}, {"rectBindEvent", target}});
}

/// "tip", "tap" and "look" stand for a step's displays and its end; what is written out beside them wins.
Any spelledOut(const Any& written) {
    const bool taps = written.has("tap"), looks = written.has("look");
    if (!taps && !looks && !written.has("tip")) return written;
    const Any& named = written[taps ? "tap" : "look"];
    const Any spot = named.isMap() ? named : Any::Map{{"type", "ClickArea"}, {"param1", named}};

    Any::List displays;  // the tip first: it chooses the hand
    if (written.has("tip")) displays.push_back(Any::Map{{"type", "GuideInfo"}, {"value", written["tip"]}});
    if (taps) displays.push_back(Any::Map{{"type", "LightSpot"}, {"rectBindEvent", spot}});
    if (taps || looks)
        displays.push_back(Any::Map{
            {"type", taps ? "Arrow" : "UntouchedLightSpot"}, {"rectBindEvent", spot}, {"circleInfo", Any::Map()}});

    Any::Map members{{"displayList", displays}, {"finishInputEvent", taps ? spot : Any::Map{{"type", "ClickAny"}}}};
    for (const auto& [name, value] : written.map())
        if (name != "tip" && name != "tap" && name != "look") members.set(name, value);
    return members;
}

Any step(const Any& written) {
    return record(spelledOut(written),
                  {{"clearList", Any::List{"Dark", "LightSpot", "Arrow", "GuideInfo"}},
                   {"clickThrough", false},
                   {"changeType", "None"},
                   {"changeValue", 0},
                   {"displayList", Any::List()},
                   {"finishInputEvent", Any::Map{{"type", "Immediately"}}}},
                  {{"clearList", each<numberOf<zr::FTEStepDisplayType>>},
                   {"changeType", numberOf<zr::FTEStepChangeType>},
                   {"displayList", each<display>},
                   {"finishInputEvent", event},
                   {"finishInputEvent2", event}});
}

constexpr Member kColumns[] = {{"timeline", timeline},
                               {"levelPassType", numberOf<zr::ELevelPassType>},
                               {"levelFailType", numberOf<zr::ELevelFailedType>},
                               {"initEvent", lessonLevels},
                               {"triggerEvent", event},
                               {"stepList", each<step>}};

}

Any expandShorthand(std::string_view column, const Any& value) {
    const Member* known = std::ranges::find(kColumns, column, &Member::name);
    return known == std::end(kColumns) ? value : known->expand(value);
}

}
