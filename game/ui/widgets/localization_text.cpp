#include "game/ui/widgets/localization_text.h"

#include "engine/draw/world_text.h"
#include "engine/ui/graphic.h"
#include "game/foundation/util/game_util.h"

namespace zr {

namespace {

template <class T>
void translate(const engine::Component& above, std::vector<Ref<T>>& texts) {
    texts = above.object()->getAllInChildren<T>(true);
    for (const auto& text : texts)
        if (!engine::tryParseInt(text->text())) text->setText(GameUtil::GetLocalText(text->text()));
}

}

void UILocalizationText::onFirstFrame() { translate(*this, uiview); }
void LocalizationText::onFirstFrame() { translate(*this, uiview); }

}
