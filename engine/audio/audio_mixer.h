#pragma once
#include "engine/data/asset.h"

namespace engine {

/// The authored groups of the mixer, a `*.mixer` file. Loading it makes them.
class AudioMixer : public Asset {
public:
    struct Group {
        std::string name;
        std::string parent;  ///< an earlier one; "" below the master
        float volume = 1;
        FIELDS(name, parent, volume)
    };
    std::vector<Group> groups;
    bool has(std::string_view group) const;
    void onLoaded() override;
    FIELDS_OF(Asset, groups)
};

}
