#include "engine/data/registry.h"
#include "game/game.h"
#include "game/sound/animator_sound_event.h"
#include "game/sound/audio_range_inspector.h"
#include "game/sound/sound_log.h"
#include "game/sound/ts_sound_script.h"

namespace zr {

void registerSound(engine::Registry& r) {
    using namespace TSLibraryVestaSound;
    r.add<SoundGlobalSetting, engine::Asset>("SoundGlobalSetting");
    r.add<TSSoundResources, engine::Asset>("TSSoundResources");
    r.add<TreeAsset, engine::Asset>("TreeAsset");
    r.add<EventListAsset, engine::Asset>("EventListAsset");
    r.add<MixerListAsset, engine::Asset>("MixerListAsset");
    r.add<SoundEvent, engine::Asset>("SoundEvent");
    r.add<ContainerBase, engine::Asset>("ContainerBase");
    r.add<MixerContainer, ContainerBase>("MixerContainer");
    r.add<SwitchContainer, ContainerBase>("SwitchContainer");
    r.add<RandomContainer, ContainerBase>("RandomContainer");
    r.add<SequenceContainer, ContainerBase>("SequenceContainer");
    r.add<BlendContainer, ContainerBase>("BlendContainer");
    r.add<SoundSfxContainer, ContainerBase>("SoundSfxContainer");
    r.add<BGMContainer, ContainerBase>("BGMContainer");
    r.add<SoundVoiceContainer, ContainerBase>("SoundVoiceContainer");
    r.add<SoundEmptyContainer, ContainerBase>("SoundEmptyContainer");
    r.add<AnimatorSoundEvent, engine::Component>("AnimatorSoundEvent");
    r.add<AudioRangeInspector, engine::Component>("AudioRangeInspector");
    r.add<TSPointAudioScript, engine::Component>("TSPointAudioScript");
}

}
