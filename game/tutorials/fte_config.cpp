#include "game/tutorials/fte_config.h"

#include "engine/data/json.h"
#include "game/config/tables/general.h"

namespace zr {

namespace {
template <class T>
T fromCell(const std::string& json) {
    return json.empty() ? T() : engine::fromJson<T>(json);
}
}

void FTEConfig::unmarshal(const FTEConfigTemplate& row) {
    fteId = row.fteId;
    initEvent = std::make_shared<FTEInitEvent>(fromCell<FTEInitEvent>(row.initEvent));
    triggerEvent = std::make_shared<FTEEvent>(fromCell<FTEEvent>(row.triggerEvent));
    stepList = fromCell<std::vector<std::shared_ptr<FTEStepConfig>>>(row.stepList);
    fteUnForcedBMInfo = fromCell<std::vector<FTEUnForcedBMInfo>>(row.unForcedBMInfo);
    temp = row.temp;
    foodsInOrder = bracketList(row.foodsInOrder);
    clearGuide = row.clearGuide;
    startTime = row.startTime;
    repeatGuide = canAutoServe = lowerZOrder = 0;
}

void FTEConfigScheme::unmarshal() {
    forEachRow<FTEConfigTemplateByte>([this](const FTEConfigTemplate& row) {
        auto tutorial = std::make_shared<FTEConfig>();
        tutorial->unmarshal(row);
        fteConfigList.push_back(std::move(tutorial));
    });
}

}
