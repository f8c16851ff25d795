#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/handler.h"
#include "engine/data/asset.h"

namespace engine {

/// The packaged files. One index serves loading and every "does it exist": a path is matched without regard to letter
/// case, with or without its ending, together with the asked class. A sprite of an atlas is "path#name".
class Resources {
public:
    explicit Resources(std::vector<std::string> roots = {});  ///< folders; the first that has a file wins

    /// The shared asset; none when there is no such file of this class. Loading twice gives the same one.
    template <class T>
    Ref<T> load(std::string_view path) {
        return Ref<T>(dynamic_cast<T*>(load(path, typeInfo<T>()).get()));
    }
    /// The same without blocking the frame: `done` gets the asset or none, possibly within the call. Requests for one
    /// path that is under way share it.
    template <class T>
    void loadAsync(std::string_view path, Handler<Ref<T>> done) {
        loadAsync(path, typeInfo<T>(), [done](Ref<Asset> asset) { done(Ref<T>(dynamic_cast<T*>(asset.get()))); });
    }
    template <class T>
    bool exists(std::string_view path) const {
        return !find(path, typeInfo<T>()).empty();
    }

    Ref<Asset> load(std::string_view path, const TypeInfo& type);
    void loadAsync(std::string_view path, const TypeInfo& type, std::function<void(Ref<Asset>)> done);
    /// The file behind a path, "" when there is none. With `Asset` any file counts.
    std::string find(std::string_view path, const TypeInfo& type) const;
    std::vector<std::string> paths(std::string_view folder = "") const;  ///< all below it, as packaged, sorted

    /// Puts an asset made by code under a path; the game's end frees it.
    void add(std::string_view path, std::unique_ptr<Asset> asset);
    void addRoot(const std::string& folder, bool first = false);  ///< also finds files that came since
    void unload(const Ref<Asset>& asset);                         ///< all references to it read none
    /// Drops pictures and samples that no loaded scene uses; they are read again when needed.
    void freeUnused();
    /// Reads files that changed since once more, into the assets that are in use. Answers how many there were. For
    /// development.
    int reload();
    void finishLoads();  ///< answers of `loadAsync` become visible; done by every frame

    /// How a class is read from a file; `endings` are the file kinds it comes from. Data assets need none.
    using Reader = std::function<std::unique_ptr<Asset>(const std::string& file)>;
    static std::string bytesOf(const std::string& file);  ///< for readers; throws when it cannot be opened
    void addReader(const TypeInfo& type, std::vector<std::string> endings, Reader reader);

    /// How "path#name" becomes an asset of this class.
    using PartLoader = std::function<Ref<Asset>(Resources&, const std::string& path, const std::string& name)>;
    void addPart(const TypeInfo& type, PartLoader load);

private:
    struct Impl;
    struct Part {
        const TypeInfo* type;
        PartLoader load;
    };
    std::shared_ptr<Impl> impl_;
    std::vector<Part> parts_;
};

Resources& resources();

template <class T>
Ref<T> load(std::string_view path) {
    return resources().load<T>(path);
}

}
