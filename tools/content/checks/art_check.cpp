#include "engine/core/text.h"
#include "engine/data/resources.h"
#include "engine/draw/skeleton.h"
#include "engine/scene/template.h"
#include "game/config/tables/customers.h"
#include "game/config/tables/general.h"
#include "game/config/tables/kitchen.h"
#include "game/config/tables/reward_rows.h"
#include "game/config/tables/upgrade_rows.h"
#include "game/config/tables/world_rows.h"
#include "game/ui/dynamic_texture/dynamic_texture.h"
#include "tools/content/build.h"
#include "tools/content/tables/tables.h"

namespace content {

using engine::concat;
using TSLibraryVestaDynamicTexture::DynamicTexture;

namespace {

constexpr std::string_view kCommon = "UI/uioutput/common2/ui/common/";

/// Pictures that the game's code asks for by these names ("{i}": the island). A missing one would just not be seen.
const std::vector<std::pair<std::string, std::vector<std::string>>>& askedPictures() {
    static const std::vector<std::pair<std::string, std::vector<std::string>>> all{
        {"*icon",
         {"diamond", "power", "coins_m{i}", "coins_m{0}", "target_money", "target_money_m{i}", "target_dishes",
          "target_good", "zr5_combo_count1.png", "dont_discard", "dont_scorched", "dont_client", "prop_again",
          "prop_30s", "prop_3clients"}},
        {"*common01", {"button_special_03", "button_special_04", "button_yellow_m", "button_gray_M"}},
        {"*setting", {"sound", "sound01", "music", "music01"}},
        {"*level", {"red_choose", "green_choose"}},
        {"*GetItems", {"icon01", "icon02", "icon03", "icon04", "diban01", "diban02"}},
        {"*mainui", {"RV"}},
        {"*newguidecircle", {"quan01", "quan02", "quan03", "quan04", "quan05", "quan06"}},
        {"*Coins/MainCoinsIcon/coins_02_m{i}", {"coins_02_m{i}"}},
        {"*Coins/MainCoinsIcon/RV01_m{i}", {"RV01_m{i}"}},
        {"*Coins/BillWin/jinbi_m{i}", {"jinbi_m{i}"}},
        {"*Coins/MoreDiamond/gengduojinbi001_m{i}", {"gengduojinbi001_m{i}"}},
        {"*Coins/MoreDiamond/gengduojinbi009_m{i}", {"gengduojinbi009_m{i}"}},
        {"CommonCollection/UI/Foodrush", {"Collection-icon01", "Collection-icon02", "common_icon_combo.png"}},
        {"Marathon/UI/MarathonUI", {"Little-chef-icon"}}};
    return all;
}

/// Effects and movements that the code plays by name.
constexpr std::string_view kEffects[] = {"Common/tail01",
                                         "Common/tail02",
                                         "Common/tail03",
                                         "Common/add_get",
                                         "Common/add_get_1",
                                         "Common/new_show",
                                         "Common/new_show_achievement",
                                         "Common/Welcomebacklizi",
                                         "Common/gfx_chooseCookingItem",
                                         "Common/zhuanpan_main",
                                         "Common/zhuanpan_refresh",
                                         "newMain/RV_light",
                                         "newMain/RV_light_width",
                                         "MysterychestLight",
                                         "Main/P_Diamond",
                                         "Main/button_light",
                                         "Main/prop_fire",
                                         "Main/store_dim_flash",
                                         "Main/store_dim_flash01",
                                         "Main/unlockbox_flash",
                                         "Achievement/achieve_tip",
                                         "Achievement/trophy_shine",
                                         "Achievement/trophystar_show",
                                         "Achievement/goldtrophy_show",
                                         "Daily/daily_happy",
                                         "Daily/dailyreward_show",
                                         "DailyTask/DailyBounsDiamond",
                                         "Store/PiggyBank",
                                         "Store/PiggyBank_boom",
                                         "Store/P_product01",
                                         "Store/P_product02",
                                         "Up/up_getnew",
                                         "Up/up_show",
                                         "P001_Chef/black_smoke",
                                         "P001_Chef/white_smokl",
                                         "P001_Chef/item_upgrade",
                                         "P001_Chef/coins",
                                         "P001_Chef/continuous01",
                                         "P001_Chef/continuous05",
                                         "P001_Chef/bill_ap",
                                         "P001_Chef/add_continue",
                                         "P001_Chef/bill_win",
                                         "P001_Chef/billwin_bg",
                                         "P001_Chef/bill_lose",
                                         "newcooking/customer_heart",
                                         "newcooking/customer_bling",
                                         "newcooking/end_light"};
constexpr std::string_view kCurves[] = {"PopupScale",
                                        "CloseScale",
                                        "AnimationCurves/QTan",
                                        "AnimationCurves/Huxi",
                                        "AnimationCurves/LocalGetfreeHuxi",
                                        "AnimationCurves/Getfree",
                                        "Animation/AnimationCurve/QCurve",
                                        "Animation/AnimationCurve/StoreItemShowAni",
                                        "NoAdsAndOthers/Prefabs/TurnTableRotateCurve"};
constexpr std::string_view kGuestMoves[] = {"aniIdle",        "aniWalk",  "aniHappyWalk", "aniAngerWalk",
                                            "aniHappyCircle", "aniAnger", "aniAngerIdle", "aniGreeting01"};

class ArtCheck {
public:
    explicit ArtCheck(Report& report) : report_(report) {}

    void run() {
        for (const auto& [atlas, names] : askedPictures())
            for (const std::string& name : names)
                for (const char* island : {"1", "2"}) {
                    picture("the game's code", onIsland(atlas, island), onIsland(name, island));
                    if (name.find("{i}") == std::string::npos) break;  // the same on every island
                }
        for (const std::string_view effect : kEffects)
            exists<engine::Template>("the game's code", concat("Particles/Partical_Prefab/", effect));
        for (const std::string_view curve : kCurves) exists<engine::Curve>("the game's code", std::string(curve));
        tables();
        guests();
    }

private:
    static std::string onIsland(std::string path, std::string_view island) {
        if (path.starts_with('*')) path = concat(kCommon, path.substr(1));
        return engine::replaceAll(std::move(path), "{i}", island);
    }

    template <class T>
    void exists(const std::string& place, const std::string& path) {
        if (!engine::resources().exists<T>(path)) report_.error(place, concat("there is no \"", path, "\""));
    }

    void picture(const std::string& place, const std::string& atlas, const std::string& name) {
        if (name.empty()) return;
        const auto pictures = engine::load<DynamicTexture>(atlas);
        if (!pictures || !pictures->Contains(name))
            report_.error(place, concat("there is no picture \"", name, "\" in \"", atlas, "\""));
    }
    template <class Table, class Row>
    void pictureOf(const Row& row, const std::string& atlas, const std::string& name) {
        picture(placeOf(Table::kName, row.key), atlas, name);
    }

    void tables() {
        for (const auto* row : zr::BoostsConfigTemplateByte::Lis()) {
            pictureOf<zr::BoostsConfigTemplateByte>(*row, row->imagePath, row->image);
            pictureOf<zr::BoostsConfigTemplateByte>(*row, row->imagePath, row->imageLocked);
        }
        for (const auto* row : zr::UpgradeConfigTemplateByte::Lis())
            pictureOf<zr::UpgradeConfigTemplateByte>(*row, row->iamgePath, row->image);
        for (const auto* row : zr::IslandConfigTemplateByte::Lis())
            pictureOf<zr::IslandConfigTemplateByte>(*row, row->imagePath, row->unlockImage);
        for (const auto* row : zr::MapRewardConfigTemplateByte::Lis())
            pictureOf<zr::MapRewardConfigTemplateByte>(*row, row->imagePath, row->image);
        for (const auto* row : zr::NotificationConfigTemplateByte::Lis())
            pictureOf<zr::NotificationConfigTemplateByte>(*row, row->iconDyn, row->iconName);
    }

    void guests() {
        for (const auto* row : zr::CustomerAvatarTemplateByte::Lis())
            exists<engine::Template>(placeOf(zr::CustomerAvatarTemplateByte::kName, row->key), row->prefab);
        const auto figure = engine::load<engine::SkeletonData>("Skeletons/Customer.skel");
        for (const std::string_view move : kGuestMoves)
            if (!figure || !figure->animation(move))
                report_.error("Skeletons/Customer.skel", concat("guests need the animation \"", move, "\""));
    }

    Report& report_;
};

}

/// Pictures, effects and movements that are only known by their names.
void checkArt(Report& report) {
    ArtCheck(report).run();
    for (const std::string& path : engine::resources().paths()) {  // loading one only measures it
        const std::string file = engine::resources().find(path, engine::typeInfo<engine::Texture>());
        if (path.ends_with(".png") && !engine::decodePicture(engine::Resources::bytesOf(file)))
            report.error(path, "the picture is damaged");
    }
}

}
