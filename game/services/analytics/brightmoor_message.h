#pragma once
#include "game/prelude.h"

namespace zr {

/// The device, as the event of the first install describes it.
struct Props {
    std::string os, deviceName, deviceModel, cpuType;
    int memory = 0;  ///< megabytes
    std::string gpuName;
    int gpuMemory = 0;
    std::string gpuType, gpuVersion, language;
    int screenWidth = 0, screenHeight = 0;
    engine::Any GetJsonObject();  ///< fills itself in first

private:
    bool _isSetDefaultValues = false;
};

struct BrightmoorEvent {
    std::string action;
    int64_t time = 0, seq = 0;  ///< UTC seconds; a running number
    std::string networkType, appVersion, confVersion;
    std::vector<std::string> parameters;
    int level = -1;
    Props props;
    engine::Any GetJsonObject();
};

/// One post to the analytics service. Members, their order and their spelling are the service's.
struct BrightmoorMessage {
    std::string uid, client, timezone;
    std::vector<BrightmoorEvent> events;
    void Initialize();  ///< who sends
    std::string ToJson();
    void Reset();
};

}
