/*
 * Carries out sound events: an action starts, stops or changes the players of a container, and the
 * running players are kept in one PlayCache per event name. An action goes from ExecuteSoundEvent
 * through execute, which may refuse it or spread it over children, to ExecuteSoundByType, which
 * acts on the caches and the stored settings. Playing ends in PlaySoundAndRegister, which players
 * also get as a callback for their children. A finished player reports to OnPlayerOver, but stays
 * in its cache's list until that cache is next updated. Walks that call into players use copies of
 * the lists, because players may begin or end meanwhile.
 */
#include "game/sound/playback/play_container_manager.h"

#include "game/sound/sound_log.h"
#include "game/sound/ts_sound_script.h"

namespace TSLibraryVestaSound {

// Containers are matched by name, so two that share a name count as the same one. New players are
// added at the back, which is why the search runs in reverse.
Player PlayCache::GetSameContainerPlayer(const ContainerTreeElement& element) const {
    for (const Player& player : playContainerList | std::views::reverse)
        if (!player->IsStop() && player->ContainerName() == element.name()) return player;
    return nullptr;
}

void PlayCache::each(const std::function<void(ContainerPlayerBase&)>& action) const {
    // The copied pointers keep every player alive through the walk, even if an action makes its
    // cache let go of it. Players added meanwhile are not visited.
    const std::vector<Player> players = playContainerList;
    for (const Player& player : players | std::views::reverse) action(*player);
}
void PlayCache::eachOf(const ContainerTreeElement& element,
                       const std::function<void(ContainerPlayerBase&)>& action) const {
    each([&](ContainerPlayerBase& player) {
        if (player.ContainerName() == element.name()) action(player);
    });
}

void PlayCache::StopSameContainer(const SubEventDataArg& argument, const ContainerTreeElement& element) const {
    eachOf(element, [&](ContainerPlayerBase& player) {
        // eachOf also yields players that have stopped but not yet ended, and a second
        // StopContainer is kept from them here.
        if (!player.IsStop()) player.StopContainer(argument);
    });
}
// One entry for each player in the list, stopped ones included, with the newest first.
std::vector<Source> PlayCache::GetAudioSourceByEventName() const {
    std::vector<Source> sources;
    each([&](ContainerPlayerBase& player) { sources.push_back(player.GetAudioSource()); });
    return sources;
}

void PlayCache::OnUpdate(float step) {
    each([&](ContainerPlayerBase& player) { player.OnUpdate(step); });
    // Players are let go only after all have been updated, since they land in removeContainerList
    // while their own code may still be running.
    for (const Player& over : removeContainerList) std::erase(playContainerList, over);
    removeContainerList.clear();
}

void PlayContainerManager::eachCache(const std::function<void(const PlayCache&)>& action) const {
    // The last player to end takes its cache out of mPlayCacheList, so the walk needs a list of
    // its own that also keeps that cache alive.
    const std::vector<Cache> caches = mPlayCacheList;
    for (const Cache& cache : caches | std::views::reverse) action(*cache);
}
PlayContainerManager::Cache PlayContainerManager::cacheOf(std::string_view eventName) const {
    for (const Cache& cache : mPlayCacheList | std::views::reverse)
        if (cache->IsSameKey(eventName)) return cache;
    return nullptr;
}
// A cache whose players of this container have all stopped is passed over, so an older event that
// still plays it can be found instead.
PlayContainerManager::Cache PlayContainerManager::cacheOf(const ContainerTreeElement& element) const {
    for (const Cache& cache : mPlayCacheList | std::views::reverse)
        if (cache->IsSameContainer(element)) return cache;
    return nullptr;
}
size_t PlayContainerManager::PlayerCount() const {
    size_t count = 0;
    for (const Cache& cache : mPlayCacheList) count += cache->playContainerList.size();
    return count;
}

void PlayContainerManager::OnUpdate(float step) {
    // A cache created during this walk gets its first update in the next one.
    const std::vector<Cache> caches = mPlayCacheList;
    for (const Cache& cache : caches | std::views::reverse) cache->OnUpdate(step);
}

void PlayContainerManager::ExecuteSoundEvent(const Ref<SoundEvent>& event, const Place& parent) {
    if (!event) return;
    for (const SubSoundEvent& action : event->elementList) {
        if (!action.enableSelf) continue;
        // The chance is asked for Play alone; the other actions are carried out whenever they are
        // enabled.
        if (action.executeSoundType == ExecuteSoundType::Play && !action.IsProbability()) continue;
        action.ExecuteSubEvent(event->name(), parent,
                               [this](auto& argument, auto& self, auto& eventName, auto& element, auto& place) {
                                   execute(argument, self, eventName, element, place);
                               });
    }
}

void PlayContainerManager::PlayContainer(const std::string& eventName, const SubSoundEvent& subSoundEvent) {
    const Container element = subSoundEvent.containerTreeElement();
    // isBusy compares the player's ContainerPlayerTimeLength with this limit, so the music is
    // refused while that length is 10000 or less. A paused player counts as well, as long as it is
    // not stopped.
    if (element && element->containerType == ContainerType::BGM && isBusy(*element, 10000))
        return SoundLog::Log(element->name(), " 被互斥掉了!");
    // There is no event to supply them, so the argument is a default one and the parent is null.
    // The kind of action is still the one set in subSoundEvent.
    execute({}, subSoundEvent, eventName, element, nullptr);
}

void PlayContainerManager::StopAll() {
    // Builds its own argument, as no event supplies one, and goes to the caches directly.
    eachCache([](const PlayCache& cache) { cache.StopSoundAll({CurveEase::Logarithmic1, 0, 0}); });
}

// An ActorMixer is never acted on itself here: the action is passed to its children, the last one
// first, and through nested mixers down to other kinds of container. Each level repeats the
// refusal check for Play. A null element goes on to ExecuteSoundByType, because some actions need
// no container.
void PlayContainerManager::execute(const SubEventDataArg& argument, const SubSoundEvent& action,
                                   const std::string& eventName, const Container& element, const Place& parent) {
    if (action.executeSoundType == ExecuteSoundType::Play && isRefused(action))
        return SoundLog::Log("事件:play ", action.GetContainerName(), " 被互斥掉了");
    if (!element || element->containerType != ContainerType::ActorMixer)
        return ExecuteSoundByType(action.executeSoundType, argument, action, eventName, element, parent);
    for (const auto& child : element->children() | std::views::reverse)
        execute(argument, action, eventName, std::dynamic_pointer_cast<ContainerTreeElement>(child), parent);
}

// One busy entry of the list is enough to refuse. Entries whose container cannot be found are
// ignored.
bool PlayContainerManager::isRefused(const SubSoundEvent& action) const {
    return std::ranges::any_of(action.mMutexList, [&](const MutexContainerElement& entry) {
        const Container other = entry.containerTreeElement();
        return other && isBusy(*other, entry.mutexLength);
    });
}

// A mixer is busy when anything below it is; other containers are looked up by name in every
// cache.
bool PlayContainerManager::isBusy(const ContainerTreeElement& element, float seconds) const {
    if (element.containerType == ContainerType::ActorMixer && element.hasChildren())
        return std::ranges::any_of(element.children(), [&](auto& child) {
            const auto* container = dynamic_cast<const ContainerTreeElement*>(child.get());
            return container && isBusy(*container, seconds);
        });
    return std::ranges::any_of(mPlayCacheList, [&](const Cache& cache) {
        const Player player = cache->GetSameContainerPlayer(element);
        // With a limit of 2, a player whose length is 1.5 makes the container busy and one at 3
        // does not. Only the newest unstopped player of each cache is compared.
        return player && seconds >= player->ContainerPlayerTimeLength();
    });
}

void PlayContainerManager::ExecuteSoundByType(ExecuteSoundType type, const SubEventDataArg& argument,
                                              const SubSoundEvent& action, const std::string& eventName,
                                              const Container& element, const Place& parent) {
    // Applies to every kind of action that names a container. A null element passes, for the kinds
    // that act on everything.
    if (element && !element->referenceContainer) return SoundLog::LogError("容器引用的配置文件丢失: ", element->name());

    using enum ExecuteSoundType;
    // Has to be asked before anything that dereferences element, which includes newest below.
    auto needed = [&] {
        if (!element) SoundLog::LogError(enumNames(&type).nameOf(int(type)), "的container无效 :", eventName);
        return bool(element);
    };
    // Only the newest event that plays the container hears of it.
    auto newest = [&](void (PlayCache::*act)(const SubEventDataArg&, const ContainerTreeElement&) const) {
        // Within the cache found, act reaches all players of the container. If no cache plays it,
        // nothing happens.
        if (const Cache cache = cacheOf(*element)) ((*cache).*act)(argument, *element);
    };
    auto all = [&](void (PlayCache::*act)(const SubEventDataArg&) const) {
        eachCache([&](const PlayCache& cache) { (cache.*act)(argument); });
    };
    auto ofType = [&](ContainerType kind, bool muted) {
        eachCache([&](const PlayCache& cache) {
            muted ? cache.MuteSoundByType(argument, kind) : cache.UnMuteSoundByType(argument, kind);
        });
    };
    const auto driver = TSSoundScript::Instance();

    switch (type) {
        case Play:
            if (needed()) play(argument, eventName, element, parent);
            break;
        case Stop:
            if (!needed()) break;
            // Leaves the function before the delayed tasks are touched, so an ignored stop does
            // not cancel them either.
            if (action.IsIgnore(*element)) return SoundLog::Log("当前停止被忽略:", element->name());
            newest(&PlayCache::StopSameContainer);
            // Sounds still waiting for their delay would otherwise start after the stop. This
            // covers the containers below the element too.
            if (driver) driver->RemoveDelayTime(*element);
            break;
        case StopAll:
            all(&PlayCache::StopSoundAll);
            if (driver) driver->RemoveAllDelayTime();
            break;
        case Pause:
            if (needed()) newest(&PlayCache::PauseSound);
            break;
        case PauseAll: all(&PlayCache::PauseSoundAll); break;
        case Resume:
            if (needed()) newest(&PlayCache::ResumeSound);
            break;
        case ResumeAll: all(&PlayCache::ResumeSoundAll); break;
        case Break:
            if (!needed()) break;
            if (const Cache cache = cacheOf(*element)) cache->StopContainerLoop();
            break;
        case SetVolume:
            if (!needed()) break;
            // The setting is stored even if nothing plays the container now. The same
            // mGameSaveCache is handed to each new player in Initialize. Pitch and mute below
            // follow the same two steps: first the store, then the running players.
            mGameSaveCache.SetVaryVolumeTemporary(*element, argument.setData);
            newest(&PlayCache::SetVolumeSound);
            break;
        case ResetVolume:
            if (!needed()) break;
            mGameSaveCache.ResetVolumeTemporary(*element);
            newest(&PlayCache::ResetVolumeSound);
            break;
        case ResetVolumeAll:
            mGameSaveCache.RecursionResetVolumeAllTemporary();
            all(&PlayCache::ResetVolumeAllSound);
            break;
        case SetPitch:
            if (!needed()) break;
            mGameSaveCache.SetVaryPitchTemporary(*element, argument.setData);
            newest(&PlayCache::SetPitchSound);
            break;
        case ResetPitch:
            if (!needed()) break;
            mGameSaveCache.ResetPitchTemporary(*element);
            newest(&PlayCache::ResetPitchSound);
            break;
        case ResetPitchAll:
            mGameSaveCache.RecursionResetPitchAllTemporary();
            all(&PlayCache::ResetPitchAllSound);
            break;
        case Mute:
            if (!needed()) break;
            mGameSaveCache.MuteVolumeTemporary(*element);
            newest(&PlayCache::MuteSound);
            break;
        case UnMute:
            if (!needed()) break;
            mGameSaveCache.UnMuteVolumeTemporary(*element);
            newest(&PlayCache::UnMuteSound);
            break;
        case UnMuteAll:
            mGameSaveCache.UnMuteVolumeAllTemporary();
            all(&PlayCache::UnMuteSoundAll);
            break;
        case MuteBGM:
            mGameSaveCache.MuteBGM();
            ofType(ContainerType::BGM, true);
            break;
        case UnMuteBGM:
            mGameSaveCache.UnMuteBGM();
            ofType(ContainerType::BGM, false);
            break;
        case MuteOther:
            mGameSaveCache.MuteOther();
            // Everything but music is covered by two container types, so each cache is walked once
            // for either.
            ofType(ContainerType::SoundSFX, true);
            ofType(ContainerType::SoundVoice, true);
            break;
        case UnMuteOther:
            mGameSaveCache.UnMuteOther();
            ofType(ContainerType::SoundSFX, false);
            ofType(ContainerType::SoundVoice, false);
            break;
    }
}

void PlayContainerManager::play(const SubEventDataArg& argument, const std::string& eventName, const Container& element,
                                const Place& parent) {
    // cacheOf gives only a cache with an unstopped player of the container, so the player asked
    // for here is not null. A paused one is resumed in place of starting a second; one that is
    // running gets another player beside it.
    if (const Cache playing = cacheOf(*element); playing && playing->GetSameContainerPlayer(*element)->IsPause())
        return playing->ResumeSound(argument, *element);
    const bool isNew = !cacheOf(eventName);
    // The cache must exist before the player is made, because findTransformCallBack gets the
    // parent from it by event name. If the event already has a cache, the parent passed now is
    // ignored and the first one stays.
    if (isNew) mPlayCacheList.push_back(std::make_shared<PlayCache>(eventName, parent));
    PlaySoundAndRegister(argument, eventName, element, nullptr);
    // Nothing came of it: the next play begins anew, with its own parent.
    std::erase_if(mPlayCacheList, [](const Cache& cache) { return cache->playContainerList.empty(); });
}

// Returns null if the container type has no player or if the player is over at once. Otherwise the
// player is running and registered under eventName.
Player PlayContainerManager::PlaySoundAndRegister(const SubEventDataArg& argument, const std::string& eventName,
                                                  const Container& element, const PlayOver& parentCallBack) {
    Player player;
    switch (element->containerType) {
        case ContainerType::ActorMixer: player = std::make_shared<ActorMixerPlayer>(); break;
        case ContainerType::SwitchContainer: player = std::make_shared<SwitchContainerPlayer>(); break;
        case ContainerType::RandomContainer: player = std::make_shared<RandomContainerPlayer>(); break;
        case ContainerType::SequenceContainer: player = std::make_shared<SequenceContainerPlayer>(); break;
        case ContainerType::BlendContainer: player = std::make_shared<BlendContainerPlayer>(); break;
        case ContainerType::SoundSFX: player = std::make_shared<SoundSFXPlayer>(); break;
        case ContainerType::SoundVoice: player = std::make_shared<SoundVoicePlayer>(); break;
        case ContainerType::SoundEmpty: player = std::make_shared<SoundEmptyPlayer>(); break;
        case ContainerType::BGM: player = std::make_shared<BGMPlayer>(); break;
        case ContainerType::Root:
        // These two types have no player of their own.
        case ContainerType::AudioClipContainer: return nullptr;
    }
    ContainerPlayerCallBackArgs callBacks;
    // The callbacks capture this, so the manager must outlive the players that hold them.
    callBacks.containerPlayerOverCallManagerCallBack = [this](ContainerPlayerBase& over) { OnPlayerOver(over); };
    // Children take the same path as their parent and are registered in the cache of the event
    // name they are given, with over as their link back to the parent.
    callBacks.recursionCreatePlayerCallBack = [this](auto& arg, auto& name, auto& child, PlayOver over) {
        return PlaySoundAndRegister(arg, name, child, over);
    };
    callBacks.playOverCallParentCllBack = parentCallBack;
    callBacks.findTransformCallBack = [this](const std::string& name) {
        // Looked up when asked, not when the player is made; without a cache for the name the
        // answer is null.
        const Cache cache = cacheOf(name);
        return cache ? cache->parent : nullptr;
    };
    player->Initialize(argument, element, callBacks, mGameSaveCache);
    // Must be set before PlayContainer, since a player that ends at once reports to OnPlayerOver,
    // which finds its cache by this name.
    player->belongSoundEventName = eventName;
    player->PlayContainer();
    if (player->IsOver()) return nullptr;  // it had nothing to play
    // Looked up only now, because the cache may have gone while PlayContainer ran, or before a
    // child was asked for. A new one made here has no parent.
    Cache cache = cacheOf(eventName);
    if (!cache) mPlayCacheList.push_back(cache = std::make_shared<PlayCache>(eventName, nullptr));
    cache->AddPlayer(player);
    return player;
}

void PlayContainerManager::OnPlayerOver(ContainerPlayerBase& player) {
    const std::vector<Cache> caches = mPlayCacheList;
    for (const Cache& cache : caches | std::views::reverse) {
        if (!cache->IsSameKey(player.belongSoundEventName)) continue;
        // Compares addresses. A player that ends before it was registered is in no list, and there
        // is nothing to do for it.
        const auto known = std::ranges::find(cache->playContainerList, &player, &Player::get);
        if (known == cache->playContainerList.end()) continue;
        // The player is only noted down, as this call comes from its own code; PlayCache::OnUpdate
        // lets go of it.
        cache->removeContainerList.push_back(*known);
        // With two players the first to end gives 1 < 2 and the cache stays; the second gives 2 <
        // 2, which is false, and the cache is dropped at once. The next play of the event then
        // starts a new cache with its own parent.
        if (cache->removeContainerList.size() < cache->playContainerList.size()) continue;
        std::erase(mPlayCacheList, cache);
        return;
    }
}

// An event name that is not playing gives an empty vector.
std::vector<Source> PlayContainerManager::GetAudioSourceByEventName(std::string_view eventName) const {
    std::vector<Source> sources;
    for (const Cache& cache : mPlayCacheList)
        if (cache->IsSameKey(eventName))
            std::ranges::copy(cache->GetAudioSourceByEventName(), std::back_inserter(sources));
    return sources;
}

}
