#include "game/services/support/ai_helper_mono.h"

namespace zr {

// TODO: start the support service's client with the keys of the settings.
void AiHelperMono::Initialize() {}

void AiHelperMono::Show(EAiHelpEntrance entrance) {
    currentEntrance = entrance;
    // TODO: tell the service who is asking, and open its screen.
    DunlinTrackHelper::SendAIHelpShow(entrance);
}

}
