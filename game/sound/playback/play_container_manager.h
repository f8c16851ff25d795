/*
 * Keeps the players of each running event together and steers them by container, by type or all at
 * once. PlayContainerManager holds one PlayCache per event name, picks the caches that an action
 * concerns and calls their methods, which pass the action on to the players. New caches and
 * players are added at the back, so searches in reverse meet the newest first. OnUpdate has to be
 * called regularly, as it both moves the players on and lets go of those that have ended.
 */
#pragma once
#include "game/prelude.h"
#include "game/sound/playback/container_players.h"
#include "game/sound/playback/setting_caches.h"

namespace TSLibraryVestaSound {

/// The running players of one event.
class PlayCache {
public:
    PlayCache(std::string key, const Place& parent) : key(std::move(key)), parent(parent) {}

    bool IsSameKey(std::string_view name) const { return key == name; }
    // A container whose players here have all stopped does not count as played by this cache.
    bool IsSameContainer(const ContainerTreeElement& element) const { return bool(GetSameContainerPlayer(element)); }
    Player GetSameContainerPlayer(const ContainerTreeElement& element) const;  ///< the newest that is not stopped
    void AddPlayer(const Player& player) { playContainerList.push_back(player); }
    // Updates the players first and then removes those that ended, so the list may hold ended
    // players between two calls.
    void OnUpdate(float step);

    // On every player of one container; what is stopped already is not stopped again
    void StopSameContainer(const SubEventDataArg& argument, const ContainerTreeElement& element) const;
    // Unlike StopSameContainer, this and the methods like it below also reach players that have
    // stopped but are still in the list.
    void PauseSound(const SubEventDataArg& argument, const ContainerTreeElement& element) const {
        eachOf(element, [&](auto& player) { player.PauseContainer(argument); });
    }
    void ResumeSound(const SubEventDataArg& argument, const ContainerTreeElement& element) const {
        eachOf(element, [&](auto& player) { player.ResumeContainer(argument); });
    }
    void MuteSound(const SubEventDataArg& argument, const ContainerTreeElement& element) const {
        eachOf(element, [&](auto& player) { player.MuteContainer(argument); });
    }
    void UnMuteSound(const SubEventDataArg& argument, const ContainerTreeElement& element) const {
        eachOf(element, [&](auto& player) { player.UnMuteContainer(argument); });
    }
    void SetVolumeSound(const SubEventDataArg& argument, const ContainerTreeElement& element) const {
        eachOf(element, [&](auto& player) { player.SetVolumeContainer(argument); });
    }
    void ResetVolumeSound(const SubEventDataArg& argument, const ContainerTreeElement& element) const {
        eachOf(element, [&](auto& player) { player.ResetVolumeContainer(argument); });
    }
    void SetPitchSound(const SubEventDataArg& argument, const ContainerTreeElement& element) const {
        eachOf(element, [&](auto& player) { player.SetPitchContainer(argument); });
    }
    void ResetPitchSound(const SubEventDataArg& argument, const ContainerTreeElement& element) const {
        eachOf(element, [&](auto& player) { player.ResetPitchContainer(argument); });
    }
    // On every player
    void StopSoundAll(const SubEventDataArg& argument) const {
        each([&](auto& player) { player.StopContainer(argument); });
    }
    void PauseSoundAll(const SubEventDataArg& argument) const {
        each([&](auto& player) { player.PauseContainer(argument); });
    }
    void ResumeSoundAll(const SubEventDataArg& argument) const {
        each([&](auto& player) { player.ResumeContainer(argument); });
    }
    void UnMuteSoundAll(const SubEventDataArg& argument) const {
        each([&](auto& player) { player.UnMuteContainer(argument); });
    }
    void ResetVolumeAllSound(const SubEventDataArg& argument) const {
        each([&](auto& player) { player.ResetVolumeContainer(argument); });
    }
    void ResetPitchAllSound(const SubEventDataArg& argument) const {
        each([&](auto& player) { player.ResetPitchContainer(argument); });
    }
    // Every player is told the type, whatever its own container is, and deals with it itself.
    void MuteSoundByType(const SubEventDataArg& argument, ContainerType type) const {
        each([&](auto& player) { player.MuteSoundByType(argument, type); });
    }
    void UnMuteSoundByType(const SubEventDataArg& argument, ContainerType type) const {
        each([&](auto& player) { player.UnMuteSoundByType(argument, type); });
    }
    // Takes no container: the loops of all players in the cache are concerned.
    void StopContainerLoop() const {
        each([](auto& player) { player.StopContainerLoop(); });
    }
    std::vector<Source> GetAudioSourceByEventName() const;

    /// The newest first. What ends or comes meanwhile does no harm.
    void each(const std::function<void(ContainerPlayerBase&)>& action) const;
    // Matches by container name and leaves stopped players in; an action that minds them has to
    // check.
    void eachOf(const ContainerTreeElement& element, const std::function<void(ContainerPlayerBase&)>& action) const;

    // The name of the event, compared with belongSoundEventName when a player ends.
    const std::string key;
    const Place parent;  ///< where the sounds hang, as the first play said; none: under the driver
    // removeContainerList holds players that have ended but are still in playContainerList. Once
    // it is as long as that list, the manager drops the whole cache.
    std::vector<Player> playContainerList, removeContainerList;
};

/// Turns fired events into actions on the container tree.
class PlayContainerManager {
public:
    // A null event is ignored. The parent matters only if the event has no cache yet.
    void ExecuteSoundEvent(const Ref<SoundEvent>& event, const Place& parent);
    /// Plays outside an event; music that already plays is refused.
    void PlayContainer(const std::string& eventName, const SubSoundEvent& subSoundEvent);
    // Reaches the players of all caches, with no event involved.
    void StopAll();
    // A cache that loses its last player during the walk stays alive until the walk is over.
    void OnUpdate(float step);
    std::vector<Source> GetAudioSourceByEventName(std::string_view eventName) const;
    bool IsBGMMute() const { return mGameSaveCache.IsBGMMute(); }
    bool IsOtherMute() const { return mGameSaveCache.IsOtherMute(); }
    // Counts list entries, so players that are stopped, or that ended since the last update, are
    // still included.
    size_t PlayerCount() const;

private:
    using Cache = std::shared_ptr<PlayCache>;
    // Calls itself for the children of an ActorMixer, so one action may reach ExecuteSoundByType
    // many times or, for an empty mixer, not at all.
    void execute(const SubEventDataArg& argument, const SubSoundEvent& action, const std::string& eventName,
                 const Container& element, const Place& parent);
    // The element may be null for the actions that concern everything; the others log an error and
    // do nothing.
    void ExecuteSoundByType(ExecuteSoundType type, const SubEventDataArg& argument, const SubSoundEvent& action,
                            const std::string& eventName, const Container& element, const Place& parent);
    // The element must not be null; ExecuteSoundByType checks that beforehand.
    void play(const SubEventDataArg& argument, const std::string& eventName, const Container& element,
              const Place& parent);
    bool isRefused(const SubSoundEvent& action) const;
    // True if a running player of the element, or of anything below a mixer, has a length of at
    // most the given seconds.
    bool isBusy(const ContainerTreeElement& element, float seconds) const;
    // parentCallBack is empty for a container started by an action and set for one that a player
    // starts as its child.
    Player PlaySoundAndRegister(const SubEventDataArg& argument, const std::string& eventName, const Container& element,
                                const PlayOver& parentCallBack);
    // Called by players through a callback, possibly in the middle of a walk over the caches.
    void OnPlayerOver(ContainerPlayerBase& player);

    // Null if the event has no running cache.
    Cache cacheOf(std::string_view eventName) const;
    Cache cacheOf(const ContainerTreeElement& element) const;                   ///< the newest that plays it
    void eachCache(const std::function<void(const PlayCache&)>& action) const;  ///< the newest first

    std::vector<Cache> mPlayCacheList;
    // Volume, pitch and mute settings last here beyond the players, and every new player is given
    // this object.
    GameSaveCache mGameSaveCache;
};

}
