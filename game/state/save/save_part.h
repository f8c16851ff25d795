#pragma once
#include "game/foundation/util/data_manager.h"

namespace zr {

template <class Part>
struct SaveRow;
template <class Part>
using SaveRows = std::vector<SaveRow<Part>>;

/// What one feature keeps in the player's save: members, the operations that change them, and `static rows()` with a row
/// for each key. `StorageData` puts all parts together, so their names are used as `storage().task`. An operation that
/// changes something ends with `save(key)`; the key may be another part's.
///
/// The names and order of the members that records list in `FIELDS` are part of the players' saves, misspelt ones too.
class SavePart {
protected:
    virtual void save(std::string_view key) const = 0;
};

/// All parts of a save in one class.
template <class... Parts>
class SaveParts : public Parts... {
public:
    static void forEachPart(auto use) { (use(Parts::rows()), ...); }
};

}
