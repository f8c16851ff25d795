#pragma once
#include "game/foundation/singletons.h"
#include "game/services/analytics/dunlin_track_helper.h"

namespace zr {

/// The way to customer support. Before its screen opens, the staff are told who is writing and why.
class AiHelperMono : public ZRMonoSingleton<AiHelperMono, kOutlivesSave> {
public:
    static constexpr const char* defaultLanguage = "English";
    EAiHelpEntrance currentEntrance = EAiHelpEntrance::contactBtn;  ///< where it was last opened from

    void Show(EAiHelpEntrance entrance);
    void UpdateUserInfo(const std::string& userId, const std::string& userName, const std::string& userTags,
                        const std::string& customDataJson);
    void ResetUserInfo();
    void UpdateLanguage(const std::string& lan);
    void fields(engine::Fields& f) override;

protected:
    void Initialize() override;

private:
    void OnSupportInitialized(const std::string&);
};

}
