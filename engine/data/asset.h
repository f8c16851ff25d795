#pragma once
#include <string>

#include "engine/data/fields.h"

namespace engine {

/// Something loaded from the packaged resources and shared by all who ask for it. Games derive their data assets from
/// it: authored as `{"type": class, field: value …}`, read with the defaults of the class.
class Asset : public Tracked {
public:
    const std::string& path() const { return path_; }  ///< as packaged; "" when made by code
    const std::string& name() const { return name_; }  ///< the file's name without ending
    void setName(std::string name) { name_ = std::move(name); }
    virtual void fields(Fields&) {}
    virtual void onLoaded() {}  ///< all fields are set
    /// Drops what its file can give back and nobody has used lately. It is read again when needed.
    virtual void dropUnused() {}
    /// Becomes what `fresh` is, of the same class: its file has changed while the game runs.
    virtual void takeOver(Asset& fresh);

private:
    friend class Resources;
    std::string path_, name_;
};

/// The text of a packaged file.
class TextAsset : public Asset {
public:
    std::string text;
    void takeOver(Asset& fresh) override { text = std::move(static_cast<TextAsset&>(fresh).text); }
};

/// A value over time: authored as `[[t, v], …]`, with tangents as `[t, v, in, out]`. Smooth between its keys.
class Curve : public Asset {
public:
    struct Key {
        float time = 0, value = 0, in = 0, out = 0;
        FIELDS(time, value, in, out)
    };
    Curve();  ///< the straight line from (0, 0) to (1, 1)
    explicit Curve(std::vector<Key> keys) : keys(std::move(keys)) {}
    float evaluate(float time) const;  ///< the end values hold outside the keys; 0 without keys
    float duration() const { return keys.empty() ? 0 : keys.back().time; }
    void smooth();  ///< tangents that run evenly through the neighbours of each key

    std::vector<Key> keys;
    FIELDS_OF(Asset, keys)
};
std::vector<Curve::Key> curveKeys(const Any& authored);  ///< empty when it is no curve

}
