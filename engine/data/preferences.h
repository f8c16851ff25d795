#pragma once
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/ordered_map.h"

namespace engine {

/// The player's stored values: strings, integers and floats under string keys. Reading a key that is absent, or holds
/// another type, gives the caller's default. Nothing reaches the disk before `save()`, which replaces the file as a
/// whole.
class Preferences {
public:
    using Value = std::variant<int, float, std::string>;

    /// Reads `file`; "" keeps all in memory. Every save is written twice, so a damaged file is put aside under a name
    /// of its own and its copy takes over. Throws std::runtime_error when a file is there but cannot be opened: the
    /// next save would destroy it.
    explicit Preferences(std::string file = "");

    int getInt(std::string_view key, int otherwise = 0) const;
    float getFloat(std::string_view key, float otherwise = 0) const;
    std::string getText(std::string_view key, std::string otherwise = "") const;
    void setInt(std::string_view key, int value);
    void setFloat(std::string_view key, float value);
    void setText(std::string_view key, std::string value);

    bool has(std::string_view key) const;
    const Value* find(std::string_view key) const;
    void remove(std::string_view key);
    void clear();
    std::vector<std::string> keys() const;  ///< sorted
    bool save();
    bool hasFailed() const { return hasFailed_; }  ///< the last `save()`

    const OrderedMap<std::string, Value>& saved() const { return saved_; }  ///< what the next start will find

private:
    std::string file_;
    OrderedMap<std::string, Value> values_, saved_;
    bool hasFailed_ = false;
};

Preferences& preferences();

}
