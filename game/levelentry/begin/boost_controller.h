#pragma once
#include "game/config/item_types.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

class BoostNumController;
enum class ELevelFailedType;
enum class ELevelPassType;

/// One button of the boost row.
class BoostController : public engine::Component {
public:
    static bool isAvailable(BoostType type);  ///< unlocked, or given early by its tutorial
    static std::string getBgImage(BoostType type, bool isDisable);

    void init(BoostType type, std::function<void(BoostType)> callback);  ///< invisible until its entrance
    void PlayStartAni(bool exe);  ///< the entrance; `exe`: an unlimited boost then chooses itself
    void setRecommandedState(ELevelPassType passType, ELevelFailedType failType);
    void refresh();

    BoostType boostType = BoostType::None;
    engine::Handlers<BoostType> clickCallback;
    bool startAniFinish = false;  ///< taps count from then on

    ObjectRef icon, ndRecommand;
    Ref<BoostNumController> ndNum;
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> bg;
    void fields(engine::Fields& f) override;

private:
    void chooseByItself();
};

}
