/*
 * Describes how the tutorial progress is stored: one row turns the finished steps into a text and
 * back, the other keeps the named flags. The row keys must match the names passed to save.
 */
#include "game/tutorials/tutorial_save.h"

#include "game/state/save/save_row.h"
#include "game/tutorials/guider_step.h"

namespace zr {

namespace {

/// Steps joined by "#"; an empty list is never written. Earlier versions joined them by "|".
SaveRow<TutorialSave> guiderSteps() {
    const std::string key = "SaveGuiderStep";
    const auto write = [=](const TutorialSave& data) {
        std::vector<std::string> steps;
        for (const GuiderStep step : data.guiderStepArray) steps.push_back(engine::toText(int(step)));
        if (!steps.empty()) PlayerPrefsEx::SetString(key, engine::joinTexts(steps, "#"));
    };
    const auto read = [=](TutorialSave& data) {
        // Cleared first, so that a missing key leaves an empty list and not the previous steps.
        data.guiderStepArray.clear();
        PlayerPrefsEx::ReadText(key, [&](const std::string& text) {
            std::vector<GuiderStep> steps;
            // "1|2#3" becomes "1#2#3" and gives steps 1, 2 and 3; empty pieces, as in "4##7", are
            // skipped.
            for (const std::string& step : engine::split(engine::replaceAll(text, "|", "#"), "#"))
                if (!step.empty()) steps.push_back(GuiderStep(engine::parseInt(step)));
            data.guiderStepArray = std::move(steps);
            // Runs after the assignment, because write stores what data holds.
            if (text.find('|') != std::string::npos) write(data);
        });
    };
    return {key, write, read};
}

}

SaveRows<TutorialSave> TutorialSave::rows() {
    return {
        guiderSteps(),
        saveRow("SaveFteData", &TutorialSave::fteData),
    };
}

void TutorialSave::setFteDataValue(const std::string& name, bool value) {
    fteData.set(name, value);
    save("SaveFteData");
}

}
