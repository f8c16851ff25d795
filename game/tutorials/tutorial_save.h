#pragma once
#include "game/state/save/save_part.h"

namespace zr {

enum class GuiderStep;

/// The lessons and guides that are done.
class TutorialSave : public SavePart {
public:
    std::vector<GuiderStep> guiderStepArray;  ///< the finished ones
    DictionaryEx<std::string, bool> fteData;

    void saveGuiderStep() const { save("SaveGuiderStep"); }
    void setFteDataValue(const std::string& name, bool value);

    static SaveRows<TutorialSave> rows();
};

}
