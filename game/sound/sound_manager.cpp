/*
 * Turns an event name into its authored event and hands that to the sound driver, and requests the
 * sound effects ahead of use. Lookups are remembered by name, so a repeated event skips the search
 * in the resources.
 */
#include "game/sound/sound_manager.h"

#include "game/sound/sound_log.h"
#include "game/sound/ts_sound_script.h"

namespace TSLibraryVestaSound {

void SoundManager::ExecuteEvent(std::string_view eventName, const ObjectRef& parent) {
    const auto driver = TSSoundScript::Instance();
    if (!driver) return;
    static engine::Static<std::unordered_map<std::string, Ref<SoundEvent>>> m_SoundEvenDic;
    // Colons are dropped before lookup and logging, so A:B and AB are the same event.
    const std::string name = engine::replaceAll(std::string(eventName), ":", "");
    // A sound must never end the call that fires it.
    engine::guarded("a sound event", name, [&] {
        auto known = m_SoundEvenDic->find(name);
        // If the resources return no event, that is stored too, so the name is searched for once
        // but reported at each call. Without resources nothing is stored and the next call tries
        // again.
        if (known == m_SoundEvenDic->end())
            if (const auto resources = TSSoundResources::instance())
                known = m_SoundEvenDic->emplace(name, resources->GetSoundEventByName(name)).first;
        const auto event = known == m_SoundEvenDic->end() ? nullptr : known->second;
        if (!event) return SoundLog::LogError("------------------------------不存在这个SoundEvent : ", name);
        // Arguments are built before Log can ask IsOn, so this test spares the listing of actions
        // while the log is off.
        if (SoundLog::IsOn())
            SoundLog::Log("------------------------------触发这个SoundEvent : ", name, "\n<------------",
                          event->GetSubEventListFormat(), "\n------------>");
        driver->ExecuteSoundEvent(event, parent);
    });
}

void SoundManager::PreloadTSSoundResources() {
    const auto resources = TSSoundResources::instance();
    if (!resources || !resources->mTreeAsset) return;
    // So that no event has to wait for a file. Effects are decoded now, music when it plays.
    for (const auto& element : resources->mTreeAsset->treeElements)
        if (const auto sound = engine::as<SoundSfxContainer>(element->referenceContainer))
            for (const ReferenceAudioClipItemInfo& clip : sound->mReferenceAudioClipBox.clipInfoList)
                engine::resources().loadAsync<engine::SoundClip>(clip.audioClipFullPath, [](auto) {});
}

Ref<engine::SoundClip> SoundManager::LoadAudioClip(const std::string& path, const Ref<engine::AudioSource>&) {
    return LoadAsset<engine::SoundClip>(path);
}

}
