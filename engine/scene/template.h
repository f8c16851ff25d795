#pragma once
#include <functional>

#include "engine/data/asset.h"
#include "engine/data/json.h"

namespace engine {

/// An authored tree of objects: the text of a `*.prefab` file (one object) or of a `*.scene` file
/// (`{"roots": [objects]}`). It is JSON, with comments from "//" to the end of a line. An object has these members:
///
///   name                text without "/"; needed
///   active, layer, tag  true, the parent's layer, "" when absent
///   pos, rot, scale     [x, y] or [x, y, z]; z angle or [x, y, z]; number or [x, y, z]
///   rect                makes it a UI object: min, max, pivot, pos, size, or off [left, bottom, right, top] in place
///                       of pos and size; .5, .5, .5, [0, 0], [100, 100] when absent. A `pos` beside it gives only z
///   components          [{"type": registered name, "enabled": bool, field: value …}]
///   children            objects in order, which is also the order of drawing and layout
///   use, set            a nested template's path, and overrides: {"child/path": {"Component.field": value, "member":
///                       value}}, "" for its root. Own members replace the template's (those of `rect` one by
///                       one); own components and children are appended
///
/// Field values: bool, number, text; enumerations by name; vectors, rectangles, borders as arrays; colours
/// "#RRGGBB[AA]"; curves as [[t, v], …] or a path; lists as arrays; records as objects. A reference into the same file
/// is "#path/from/root" ("#" is the root, "a/b[1]" the second b; in a scene "#/name/…" starts at a root), or
/// "#path:Class" for a certain component. An asset is its resource path, a sprite "path#name".
class Template : public Asset {
public:
    Template() = default;
    Template(std::string_view text, bool isScene);  ///< throws DataError when it does not parse

    Any tree;
    bool isScene = false;
    int lineOf(const Any& object) const;  ///< of a {…} inside `tree`; 0 when it was not read from a text
    void takeOver(Asset& fresh) override;

private:
    std::vector<int> lines_;  // of every {…}, in the order in which they open
};

/// Sets a reference to an asset from its authored form: a path, a curve written out, or none. `fault` tells what is
/// wrong.
void loadReference(const Any& from, void* field, const FieldType& type, std::string& fault);

/// A fault of an authored file: where, and what was expected there.
struct ContentFault {
    std::string place;  ///< "Prefabs/PopupPower.prefab:12: frame/close"
    std::string text;
};
/// Everything wrong with a template: unknown components, fields and assets, references to missing children, required
/// fields that are not set, `use` in a circle. At run time each of these is a log line and reads as none.
std::vector<ContentFault> check(const Template& file);

}
