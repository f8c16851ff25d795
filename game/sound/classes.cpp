/*
 * Makes the sound types known to the registry, each paired with its base type.
 */
#include "engine/data/registry.h"
#include "game/game.h"
#include "game/sound/animator_sound_event.h"
#include "game/sound/sound_log.h"
#include "game/sound/tree/audio_range_inspector.h"
#include "game/sound/ts_sound_script.h"

namespace zr {

void registerSound(engine::Registry& r) {
    using namespace TSLibraryVestaSound;
    r.add<SoundGlobalSetting, engine::Asset>();
    r.add<TSSoundResources, engine::Asset>();
    r.add<TreeAsset, engine::Asset>();
    r.add<EventListAsset, engine::Asset>();
    r.add<MixerListAsset, engine::Asset>();
    r.add<SoundEvent, engine::Asset>();
    // Registered as an asset itself, then named as the base of the container kinds that follow, so
    // they are entered as containers and not as bare assets.
    r.add<ContainerBase, engine::Asset>();
    r.add<MixerContainer, ContainerBase>();
    r.add<SwitchContainer, ContainerBase>();
    r.add<RandomContainer, ContainerBase>();
    r.add<SequenceContainer, ContainerBase>();
    r.add<BlendContainer, ContainerBase>();
    r.add<SoundSfxContainer, ContainerBase>();
    r.add<BGMContainer, ContainerBase>();
    r.add<SoundVoiceContainer, ContainerBase>();
    r.add<SoundEmptyContainer, ContainerBase>();
    // From here on the types are components, which sit on scene objects rather than being loaded
    // as assets.
    r.add<AnimatorSoundEvent, engine::Component>();
    r.add<AudioRangeInspector, engine::Component>();
    r.add<TSPointAudioScript, engine::Component>();
}

}
