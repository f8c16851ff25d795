#include "tools/content/art/art_figure.h"

#include "engine/core/text.h"
#include "engine/data/json.h"

namespace content {

using engine::Any;
using engine::concat;
using engine::Vec2;

namespace {

Any::List listOf(Vec2 v) { return {v.x, v.y}; }

constexpr float kPixels = 100;  // of one world unit
Vec2 inUnits(Vec2 pixels) { return {pixels.x / kPixels, -pixels.y / kPixels}; }

}

Figure::Figure(const Any& source, std::string place, Studio& studio, Report& report)
    : source_(source), path_(source["figure"].get<std::string>()), place_(std::move(place)), report_(report) {
    for (const auto& [look, changes] : source["looks"].map())
        for (const auto& [slot, content] : source["slots"].map())
            for (const Any& part : content["parts"].list()) {
                const std::string name = part.get<std::string>();
                const Any& other = changes["parts"][name];
                Any::Map picture{{"from", source["drawing"]}, {"part", other.isText() ? other : part}};
                if (changes.has("colors")) picture["colors"] = changes["colors"];
                uses_.push_back({look, name, content["bone"].get<std::string>(), pictures_.size()});
                pictures_.push_back(studio.describe(concat(look, "_", name), picture, {}, concat(place_, ": ", look)));
            }
}

Vec2 Figure::boneAt(const std::string& name) const {
    const Any::List& bone = source_["bones"][name].list();
    if (bone.size() == 3) return {bone[1].get<float>(), bone[2].get<float>()};
    report_.error(place_, concat("the bone \"", name, "\" should be [\"its parent\", x, y]"));
    return {};
}

void Figure::share() {
    std::map<std::string, size_t> seen;
    std::vector<Picture> kept;
    std::vector<size_t> places;
    for (Picture& p : pictures_) {
        trim(p);
        std::string key = concat(p.left, ",", p.top, ",", p.width, ",");
        key.append(p.bitmap.bytes.begin(), p.bitmap.bytes.end());
        const auto [found, isNew] = seen.emplace(std::move(key), kept.size());
        places.push_back(found->second);
        if (isNew) kept.push_back(std::move(p));
    }
    pictures_ = std::move(kept);
    for (Use& use : uses_) use.picture = places[use.picture];
}

std::string Figure::skeleton() {
    Any::List bones, slots, skins, animations;
    for (const auto& [name, bone] : source_["bones"].map()) {
        const std::string parent = bone.list().empty() ? "" : bone.list()[0].get<std::string>();
        const Vec2 from = parent.empty() ? boneAt("ground") : boneAt(parent);
        bones.push_back(
            Any::Map{{"name", name}, {"parent", parent}, {"position", listOf(inUnits(boneAt(name) - from))}});
    }
    for (const auto& [name, content] : source_["slots"].map()) {
        slots.push_back(Any::Map{{"name", name}, {"bone", content["bone"]}, {"picture", content["parts"].list()[0]}});
    }
    std::string look;
    Any::Map pictures;
    auto endLook = [&] {
        if (!look.empty()) skins.push_back(Any::Map{{"name", look}, {"pictures", std::exchange(pictures, {})}});
    };
    for (const Use& use : uses_) {
        if (use.look != look) {
            endLook();
            look = use.look;
        }
        const Picture& p = pictures_[use.picture];
        const Vec2 middle{float(p.left) + float(p.width) / 2, float(p.top) + float(p.height) / 2};
        pictures[use.part] =
            Any::Map{{"sprite", concat(path_, "#", p.name)}, {"position", listOf(inUnits(middle - boneAt(use.bone)))}};
    }
    endLook();
    for (const auto& [name, animation] : source_["animations"].map()) {
        Any::List tracks;
        for (const auto& [track, keys] : animation.map()) {
            if (track == "length") continue;
            const size_t dot = track.find('.');
            Any::List times;
            for (const Any& key : keys.list()) {
                const Any::List& parts = key.list();
                Any::Map made{{"time", parts[0]}};
                if (parts[1].isText())
                    made["picture"] = parts[1];
                else
                    made["value"] = Any::List{parts[1], parts.size() > 2 ? parts[2] : parts[1]};
                times.emplace_back(std::move(made));
            }
            tracks.push_back(Any::Map{{"of", track.substr(0, dot)},
                                      {"property", dot == std::string::npos ? "" : track.substr(dot + 1)},
                                      {"keys", std::move(times)}});
        }
        animations.push_back(Any::Map{{"name", name}, {"length", animation["length"]}, {"tracks", std::move(tracks)}});
    }
    return engine::writeJson(Any::Map{{"type", "SkeletonData"},
                                      {"bones", std::move(bones)},
                                      {"slots", std::move(slots)},
                                      {"skins", std::move(skins)},
                                      {"animations", std::move(animations)}});
}

}
