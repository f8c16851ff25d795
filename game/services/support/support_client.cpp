#include "game/services/support/support_client.h"

#include "engine/host/host.h"

namespace zr {

namespace {
void call(std::string_view method, const std::vector<engine::HostArgument>& arguments) {
    engine::host().callStatic("com.copperladle.Support", method, arguments);
}
}

void SupportClient::init(const std::string& appKey, const std::string& domain, const std::string& appId,
                         const std::string& language, const std::string& listener) {
    call("init", {appKey, domain, appId, language, listener});
}

void SupportClient::updateUserInfo(const std::string& userId, const std::string& userName, const std::string& tags,
                                   const std::string& customDataJson) {
    call("updateUserInfo", {userId, userName, tags, customDataJson});
}

void SupportClient::resetUserInfo() { call("resetUserInfo", {}); }
void SupportClient::updateLanguage(const std::string& language) { call("updateLanguage", {language}); }

void SupportClient::show(const std::string& entranceId, const std::string& welcomeMessage) {
    call("show", {entranceId, welcomeMessage});
}

}
