/*
 * Finds packaged files by a path and a class, reads them once and keeps the resulting assets.
 * `addRoot` fills an index of files, `load` picks the file that fits the class, lets a reader or
 * the JSON path build the asset, and stores it under class and path. `loadAsync` only queues;
 * `finishLoads` later passes the queue through the same `load`. `reload` goes over the index again
 * and renews assets in place. Readers and part loaders have to be added before the first load that
 * needs them.
 */
#include "engine/data/resources.h"

#include <algorithm>
#include <deque>
#include <map>

#include "engine/core/faults.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/registry.h"
#include "engine/scene/template.h"

namespace engine {

namespace {
/// "Prefabs/Popup.prefab" → "prefabs/popup" and ".prefab"
std::pair<std::string, std::string> parts(std::string_view path) {
    const std::string all = lower(path);
    const size_t slash = all.rfind('/'), dot = all.rfind('.');
    // A dot before the last slash belongs to a folder, so "a.b/c" has no ending.
    if (dot == std::string::npos || (slash != std::string::npos && dot < slash)) return {all, ""};
    return {all.substr(0, dot), all.substr(dot)};
}
}

std::string Resources::bytesOf(const std::string& file) {
    std::optional<std::string> bytes = files::read(file);
    if (!bytes) throw DataError("it cannot be opened");
    return std::move(*bytes);
}

struct Resources::Impl {
    // Both index keys of a file share one record, so the read time and the class found through one
    // key also hold for the other.
    struct File {
        std::string path, full, ending;  // as packaged; on the disk; in small letters
        int64_t written = 0;             // when it was last read; 0 before
        std::string type;                // the class of a data asset, once somebody asked
        bool typeKnown = false;
    };
    struct Kind {
        const TypeInfo* type;
        std::vector<std::string> endings;
        Reader read;
    };
    struct Waiting {
        std::string path;
        const TypeInfo* type;
        std::vector<std::function<void(Ref<Asset>)>> done;
    };
    std::vector<std::string> roots;
    std::map<std::string, std::vector<std::shared_ptr<File>>> index;  // by path, once with and once without the ending
    std::vector<Kind> kinds;
    // The class in the key is the one asked for, so a single file can have an asset for each class
    // it is loaded as.
    std::unordered_map<std::string, std::unique_ptr<Asset>> loaded;  // by class and file
    std::deque<Waiting> waiting;

    void addRoot(const std::string& root, bool first) {
        std::vector<std::string> found = files::list(root, true);
        // Files that share a stem are tried in the order of the index, so sorting keeps the choice
        // between them independent of the disk's order.
        std::ranges::sort(found);
        for (const std::string& full : found) {
            auto file = std::make_shared<File>();
            // Cuts off the root and one separator, so a root is given without a slash at its end.
            file->path = full.substr(root.size() + 1);
            file->full = full;
            const auto [stem, ending] = parts(file->path);
            file->ending = ending;
            // "Prefabs/Popup.prefab" goes under "prefabs/popup" and "prefabs/popup.prefab"; a file
            // without an ending has one key.
            const std::vector<std::string> keys = ending.empty() ? std::vector{stem} : std::vector{stem, stem + ending};
            for (const std::string& key : keys) {
                auto& list = index[key];
                const auto same =
                    std::ranges::find_if(list, [&](auto& f) { return lower(f->path) == lower(file->path); });
                // For the same packaged path the earlier root keeps its file, unless the new root
                // is to come first. When the same disk file is listed again, a fresh record takes
                // the place of the old one.
                if (same == list.end())
                    list.push_back(file);
                else if (first || (*same)->full == full)
                    *same = file;
            }
        }
    }

    const Kind* kindOf(const TypeInfo& type) const {
        // Compares addresses, so a class has to be asked for with the very `TypeInfo` object its
        // reader was added with.
        const auto it = std::ranges::find(kinds, &type, &Kind::type);
        return it == kinds.end() ? nullptr : &*it;
    }

    /// Whether `file` can be read as `type`: by its ending, or by the class that a data asset names.
    bool fits(File& file, const TypeInfo& type) {
        if (&type == &typeInfo<Asset>()) return true;
        if (const Kind* kind = kindOf(type);
            kind && std::ranges::find(kind->endings, file.ending) != kind->endings.end())
            return true;
        const Registry::Class* wanted = registry().find(*type.type);
        // Past this point only data assets are left, and those need a registered class that is not
        // a component.
        if (!wanted || wanted->isComponent) return false;
        if (!file.typeKnown) {
            // Set before the look into the file, so that a file without a readable class is not
            // opened again for each question.
            file.typeKnown = true;
            // An ending that belongs to a reader, such as ".prefab", rules out a data asset
            // without opening the file. ".json" and ".asset" are let through, since ".json" is
            // also an ending of plain text.
            const bool other = std::ranges::any_of(kinds, [&](const Kind& k) {
                return std::ranges::find(k.endings, file.ending) != k.endings.end() && file.ending != ".json" &&
                       file.ending != ".asset";
            });
            if (!other) {
                const std::string text = files::read(file.full, 300).value_or("");
                if (const size_t at = text.find("\"type\""); text.find('{') < at && at != std::string::npos) {
                    // In {"type": "Quest"} the key starts at 1, the colon is at 7 and the next
                    // quote at 9, so the name runs from 10 up to the quote at 15. A missing colon
                    // or quote gives npos, and npos + 1 is 0, which the next line refuses.
                    const size_t from = text.find('"', text.find(':', at)) + 1;
                    if (from != 0) file.type = text.substr(from, text.find('"', from) - from);
                }
            }
        }
        // A class that nobody registered makes the file fit nothing here.
        const Registry::Class* own = file.type.empty() ? nullptr : registry().find(file.type);
        return own && registry().derives(*own, *wanted);
    }

    File* find(std::string_view path, const TypeInfo& type) {
        while (path.starts_with('/')) path.remove_prefix(1);
        // Several files can share a key, as a picture and a prefab of the same stem do; the first
        // that fits the class is taken.
        const auto it = index.find(lower(path));
        if (it != index.end())
            for (auto& file : it->second)
                if (fits(*file, type)) return file.get();
        // ".dyn" and ".prefab" are often asked for where the package has the name with another ending, and the reverse
        const auto [stem, ending] = parts(path);
        // Without an ending the first search has already used the stem, so there is nothing more
        // to try.
        const auto other = ending.empty() ? index.end() : index.find(stem);
        if (other != index.end())
            for (auto& file : other->second)
                if (fits(*file, type)) return file.get();
        return nullptr;
    }

    std::unique_ptr<Asset> read(File& file, const TypeInfo& type) {
        // The time is taken before the content, so that a write during the reading still counts as
        // a change for `reload`.
        file.written = files::lastWriteTime(file.full).value_or(0);
        const Kind* kind = kindOf(type);
        // A reader for this class and ending goes first; everything else is taken as a JSON data
        // asset that names its own class, which may be derived from the one asked for.
        if (kind && std::ranges::find(kind->endings, file.ending) != kind->endings.end()) return kind->read(file.full);
        const Any tree = parseJson(bytesOf(file.full));
        const Registry::Class* own = registry().find(tree["type"].get<std::string>());
        if (!own || !own->info->create) throw DataError("its class cannot be made");
        std::unique_ptr<Asset> asset(dynamic_cast<Asset*>(own->info->create()));
        if (asset) fill(*asset, *own->info, tree, file.path);
        return asset;
    }

    static void fill(Asset& asset, const TypeInfo& type, const Any& tree, const std::string& path) {
        for (const auto& [name, value] : tree.map()) {
            // `read` has already used this entry to choose the class.
            if (name == "type") continue;
            const Field* field = type.field(name);
            // An unknown name costs only that entry. Fields that the file leaves out keep the
            // values the class was created with.
            if (!field) {
                logFault(path, ": ", type.cppName, " has no field \"", name, "\"");
                continue;
            }
            assign(value, field->in(type.cast(&asset)), *field->type, name,
                   [&](const Any& from, void* ref, const FieldType& refType, const std::string& place) {
                       std::string fault;
                       // A reference that cannot be loaded is logged with its place in the file,
                       // and the other fields are still filled.
                       loadReference(from, ref, refType, fault);
                       if (!fault.empty()) logFault(path, ": ", place, ": ", fault);
                   });
        }
    }
};

Resources::Resources(std::vector<std::string> roots) : impl_(std::make_shared<Impl>()) {
    addReader(typeInfo<TextAsset>(), {".txt", ".json", ".cfg", ".xml", ".plist", ".csv", ".bytes", ""},
              [](const std::string& file) {
                  auto asset = std::make_unique<TextAsset>();
                  asset->text = bytesOf(file);
                  return asset;
              });
    addReader(typeInfo<Template>(), {".prefab", ".scene"}, [](const std::string& file) {
        return std::make_unique<Template>(bytesOf(file), file.ends_with(".scene"));
    });
    for (const std::string& root : roots) addRoot(root);
}

void Resources::addRoot(const std::string& folder, bool first) {
    // The folder is remembered once but scanned at each call, which is how files that came later
    // get into the index.
    if (std::ranges::find(impl_->roots, folder) == impl_->roots.end()) impl_->roots.push_back(folder);
    impl_->addRoot(folder, first);
}

void Resources::addReader(const TypeInfo& type, std::vector<std::string> endings, Reader reader) {
    // A class has one reader at a time: adding another replaces the earlier one with all its
    // endings.
    std::erase_if(impl_->kinds, [&](auto& kind) { return kind.type == &type; });
    impl_->kinds.push_back({&type, std::move(endings), std::move(reader)});
}

std::string Resources::find(std::string_view path, const TypeInfo& type) const {
    const size_t hash = path.find('#');
    if (hash != std::string_view::npos) {  // a part of another asset: the asset's reader knows its names
        // Whether a part exists is known only by loading it, so even this question can read files.
        // The answer is the file of the whole asset.
        const bool known = bool(const_cast<Resources*>(this)->load(path, type));
        return known ? find(path.substr(0, hash), typeInfo<Asset>()) : "";
    }
    const Impl::File* file = impl_->find(path, type);
    return file ? file->full : "";
}

Ref<Asset> Resources::load(std::string_view path, const TypeInfo& type) {
    if (path.empty()) return nullptr;
    // The first look goes by the path as asked. It also finds what `add` stored, which needs no
    // file at all.
    const std::string made = concat(type.cppName, ":", lower(path));
    if (const auto it = impl_->loaded.find(made); it != impl_->loaded.end()) return it->second.get();
    if (path.find('#') != std::string_view::npos) {
        const Part* part = nullptr;
        // The search runs to the end, so the loader added last for a class is the one used.
        for (const Part& p : parts_)
            if (p.type == &type) part = &p;
        const size_t hash = path.find('#');
        return part ? part->load(*this, std::string(path.substr(0, hash)), std::string(path.substr(hash + 1)))
                    : nullptr;
    }
    Impl::File* file = impl_->find(path, type);
    if (!file) return nullptr;
    // Different spellings meet here: "ui/title" and "UI/Title.prefab" lead to the same file and so
    // to the same asset.
    const std::string key = concat(type.cppName, ":", lower(file->path));
    if (const auto it = impl_->loaded.find(key); it != impl_->loaded.end()) return it->second.get();
    std::unique_ptr<Asset> asset;
    try {
        // A failed read is logged and nothing is stored, so the next `load` tries again.
        asset = impl_->read(*file, type);
    } catch (const std::exception& error) { logFault(file->path, " cannot be read: ", error.what()); }
    if (!asset) return nullptr;
    asset->path_ = file->path;
    if (asset->name_.empty()) {
        const std::string& whole = file->path;
        const size_t from = whole.rfind('/') + 1, dot = whole.rfind('.');
        // "UI/Title.prefab" gives from 3 and dot 8, so five letters, "Title". Without any dot the
        // length is npos, which takes the rest.
        asset->name_ = whole.substr(from, dot > from && dot != std::string::npos ? dot - from : dot);
    }
    const Ref<Asset> result(asset.get());
    // Stored before `onLoaded` runs, so that a load of the same file from in there gets this asset
    // instead of reading it again.
    impl_->loaded[key] = std::move(asset);
    guarded("onLoaded", result->path(), [&] { result->onLoaded(); });
    return result;
}

void Resources::addPart(const TypeInfo& type, PartLoader load) { parts_.push_back({&type, std::move(load)}); }

void Resources::loadAsync(std::string_view path, const TypeInfo& type, std::function<void(Ref<Asset>)> done) {
    // Nothing is loaded here. A request for the same class and path, letter case aside, joins the
    // one that waits, and all its callbacks run from one load.
    const auto same =
        std::ranges::find_if(impl_->waiting, [&](auto& w) { return w.type == &type && lower(w.path) == lower(path); });
    if (same != impl_->waiting.end())
        same->done.push_back(std::move(done));
    else
        impl_->waiting.push_back({std::string(path), &type, {std::move(done)}});
}

void Resources::finishLoads() {
    int64_t budget = 4 << 20;  // bytes of files a frame: enough to go on, little enough not to be felt
    // The count is fixed at the start, so requests made by callbacks wait for the next call. The
    // budget is checked before a request, not within it: a single huge file still gets through,
    // and of files of 3 MiB two are done.
    for (size_t count = impl_->waiting.size(); count > 0 && budget > 0; --count) {
        const Impl::Waiting next = std::move(impl_->waiting.front());
        // Taken off the queue before the callbacks run, so that asking for the same path in one of
        // them starts a new request instead of joining this finished one.
        impl_->waiting.pop_front();
        // The flat 4096 makes small and missing files cost something too: at most 1024 requests
        // are answered in one call.
        budget -= files::length(find(next.path, *next.type)).value_or(0) + 4096;
        const Ref<Asset> asset = load(next.path, *next.type);
        for (const auto& done : next.done) guarded("a loaded resource", next.path, [&] { done(asset); });
    }
}

std::vector<std::string> Resources::paths(std::string_view folder) const {
    std::vector<std::string> all;
    const std::string inside = lower(folder);
    // Most files stand under two keys; only the one equal to the full path counts, so each is
    // listed once.
    for (const auto& [key, files] : impl_->index)
        for (const auto& file : files)
            if (key == lower(file->path) && key.starts_with(inside)) all.push_back(file->path);
    std::ranges::sort(all);
    return all;
}

void Resources::add(std::string_view path, std::unique_ptr<Asset> asset) {
    const TypeInfo* type = classOf(*asset);
    asset->path_ = path;
    // `load` finds this only under the same path and the asset's own class; an asset already there
    // is destroyed. The index does not learn of it, so `find` does not see it.
    impl_->loaded[concat(type ? type->cppName : "", ":", lower(path))] = std::move(asset);
}

void Resources::unload(const Ref<Asset>& asset) {
    // Compares the asset itself rather than its key. Erasing the entry destroys the asset, as the
    // map owns it.
    std::erase_if(impl_->loaded, [&](auto& entry) { return entry.second.get() == asset.get(); });
}

void Resources::freeUnused() {
    for (const auto& [key, asset] : impl_->loaded) asset->dropUnused();
}

int Resources::reload() {
    int changed = 0;
    for (auto& [key, files] : impl_->index)
        for (auto& file : files) {
            // Skips the key without the ending, so that a file is checked once, and files that
            // were never read.
            if (key != lower(file->path) || file->written == 0) continue;
            const int64_t written = files::lastWriteTime(file->full).value_or(0);
            if (written == file->written) continue;
            // Noted even if the reading below fails, so a broken file is tried again only after
            // its next change.
            file->written = written;
            ++changed;
            for (const auto& [name, asset] : impl_->loaded) {
                if (asset->path() != file->path) continue;
                try {
                    // Read as the class the asset really has, which can be derived from the class
                    // in its key.
                    const auto fresh = impl_->read(*file, *classOf(*asset));
                    if (!fresh) continue;
                    // The existing object takes the new content, so references to it stay valid; a
                    // replaced object would leave them empty.
                    asset->takeOver(*fresh);
                    asset->onLoaded();
                } catch (const std::exception& error) { logFault(file->path, " stays as it was: ", error.what()); }
            }
        }
    return changed;
}

}
