#pragma once
#include "game/prelude.h"

namespace zr {

/// A file that holds many packaged resources. While it is open, they are found like all others, so that what one bundle
/// refers to may lie in another.
class AssetBundle : public engine::Tracked {
public:
    /// None when the bytes are no bundle, are damaged, or fail the test with `crc`. The game's end closes it.
    static Ref<AssetBundle> open(std::string_view bytes, std::optional<uint32_t> crc = {});

    std::string name;
    int GetHashCode() const { return hash_; }
    bool Contains(std::string_view asset) const;  ///< by its path below the packaged resources, in any case of letters
    Ref<engine::Asset> LoadAsset(std::string_view asset, const engine::TypeInfo& type) const;
    void Unload(bool unloadAllLoadedObjects);  ///< the bundle ends; with its loaded assets, or without

    /// The bytes of a bundle with these files: packaged path and content.
    static std::string pack(const std::vector<std::pair<std::string, std::string>>& files);

private:
    std::vector<std::string> files_;  // as packaged
    int hash_ = 0;
};

}
