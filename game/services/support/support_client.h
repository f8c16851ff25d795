#pragma once
#include <string>

namespace zr {

/// The customer-support service's client, which the host runs. It reports no failures.
class SupportClient {
public:
    /// When the client is ready, the object `listener` gets the message "OnSupportInitialized".
    static void init(const std::string& appKey, const std::string& domain, const std::string& appId,
                     const std::string& language, const std::string& listener);
    static void updateUserInfo(const std::string& userId, const std::string& userName, const std::string& tags,
                               const std::string& customDataJson);
    static void resetUserInfo();
    static void updateLanguage(const std::string& language);
    static void show(const std::string& entranceId, const std::string& welcomeMessage = "");
};

}
