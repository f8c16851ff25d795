#include "game/services/analytics/brightmoor_message.h"

#include "engine/data/json.h"
#include "engine/host/host.h"
#include "game/foundation/setting_asset.h"
#include "game/services/analytics/brightmoor_setting_asset.h"
#include "game/services/native/ts_native.h"

namespace zr {

engine::Any Props::GetJsonObject() {
    if (!_isSetDefaultValues) {
        _isSetDefaultValues = true;
        const engine::Device& device = engine::device();
        os = device.system;
        deviceName = deviceModel = device.model;
        cpuType = device.processor;
        memory = device.memoryMegabytes;
        gpuName = device.graphics;
        gpuMemory = device.graphicsMegabytes;
        gpuType = device.graphicsApi;
        gpuVersion = device.graphicsVersion;
        const auto setting = SettingReader::ScriptableObject();
        const engine::SystemLanguage chosen = setting ? setting->Language : device.language;
        language = engine::lower(enumNames(&chosen).nameOf(int(chosen)));
        screenWidth = device.screenWidth;
        screenHeight = device.screenHeight;
    }
    return engine::Any::Map{{"$os", os},
                            {"$device_name", deviceName},
                            {"$device_model", deviceModel},
                            {"$cpu_type", cpuType},
                            {"$memory", memory},
                            {"$gpu_name", gpuName},
                            {"$gpu_memory", gpuMemory},
                            {"$gpu_type", gpuType},
                            {"$gpu_version", gpuVersion},
                            {"$language", language},
                            {"$screen_width", screenWidth},
                            {"$screen_height", screenHeight}};
}

engine::Any BrightmoorEvent::GetJsonObject() {
    if (appVersion.empty()) appVersion = engine::device().applicationVersion;
    engine::Any::Map json{{"$action", action},
                          {"$time", time},
                          {"$seq", seq},
                          {"$network_type", networkType},
                          {"$app_version", appVersion},
                          {"$conf_version", confVersion}};
    if (action == "$pay") {
        std::vector<std::string> payment = parameters;
        payment.resize(4);  // some reports carry no details
        json.set("$revenue", payment[0]);
        json.set("$currency", payment[1]);
        json.set("$product_id", payment[2]);
        json.set("$product_type", payment[3]);
        if (payment[1] == "USD") json.set("$revenue_usd", payment[0]);
    } else {
        for (size_t i = 0; i < parameters.size(); ++i) json.set(engine::concat("v", i + 1), parameters[i]);
    }
    if (action == "$install" && !BrightmoorSettingAsset::Instance()->trackDeviceInfo)
        json.set("$props", props.GetJsonObject());
    json.set("level", level);
    return json;
}

void BrightmoorMessage::Initialize() {
    uid = TSNative::Instance()->GetDeviceUID();
    client = "Android";
}

std::string BrightmoorMessage::ToJson() {
    const auto settings = BrightmoorSettingAsset::Instance();
    engine::Any::Map json{{"$uid", uid}};
    if (settings->useSdk && !settings->facebookId.empty()) json.set("$fb_id", settings->facebookId);
    if (settings->useSdk && !settings->androidAdjustId.empty()) json.set("$adjust_id", settings->androidAdjustId);
    json.set("$client", client);
    json.set("$timezone", timezone);
    engine::Any::List list;
    for (BrightmoorEvent& event : events) list.push_back(event.GetJsonObject());
    json.set("$events", std::move(list));
    return engine::writeJson(json);
}

void BrightmoorMessage::Reset() {
    timezone.clear();
    events.clear();
}

}
