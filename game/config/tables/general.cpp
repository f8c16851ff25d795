#include "game/config/tables/general.h"

namespace zr {

template class Table<LocaleTemplate, "LocaleTemplateByte">;
template class Table<CommonTemplate, "CommonTemplateByte">;
template class Table<GlobalConfigTemplate, "GlobalConfigTemplateByte">;
template class Table<ABTestGroupConfigTemplate, "ABTestGroupConfigTemplateByte">;
template class Table<AdjustConfigTemplate, "AdjustConfigTemplateByte">;
template class Table<SettingAdsConfigTemplate, "SettingAdsConfigTemplateByte">;
template class Table<IapLevelMapTemplate, "IapLevelMapTemplateByte">;
template class Table<EntranceiconConfigTemplate, "EntranceiconConfigTemplateByte">;
template class Table<RecommendedLevelConfigTemplate, "RecommendedLevelConfigTemplateByte">;
template class Table<NotificationConfigTemplate, "NotificationConfigTemplateByte">;
template class Table<FTEConfigTemplate, "FTEConfigTemplateByte">;
template class Table<TutorialConfigTemplate, "TutorialConfigTemplateByte">;

}
