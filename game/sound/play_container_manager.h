#pragma once
#include "game/sound/container_players.h"
#include "game/sound/setting_caches.h"

namespace TSLibraryVestaSound {

/// The running players of one event.
class PlayCache {
public:
    PlayCache(std::string key, const Place& parent) : key(std::move(key)), parent(parent) {}

    bool IsSameKey(std::string_view name) const { return key == name; }
    bool IsSameContainer(const ContainerTreeElement& element) const { return bool(GetSameContainerPlayer(element)); }
    Player GetSameContainerPlayer(const ContainerTreeElement& element) const;  ///< the newest that is not stopped
    void AddPlayer(const Player& player) { playContainerList.push_back(player); }
    void OnUpdate(float step);

    /// The newest first. What ends or comes meanwhile does no harm.
    void each(const std::function<void(ContainerPlayerBase&)>& action) const;
    void eachOf(const ContainerTreeElement& element, const std::function<void(ContainerPlayerBase&)>& action) const;

    const std::string key;
    const Place parent;  ///< where the sounds hang, as the first play said; none: under the driver
    std::vector<Player> playContainerList, removeContainerList;
};

/// Turns fired events into actions on the container tree.
class PlayContainerManager {
public:
    void ExecuteSoundEvent(const engine::Ref<SoundEvent>& event, const Place& parent);
    /// Plays outside an event; music that already plays is refused.
    void PlayContainer(const std::string& eventName, const SubSoundEvent& subSoundEvent);
    void StopAll();
    void OnUpdate(float step);
    std::vector<Source> GetAudioSourceByEventName(std::string_view eventName) const;
    bool IsBGMMute() const { return DiskGameCache::IsBGMMute(); }
    bool IsOtherMute() const { return DiskGameCache::IsOtherMute(); }
    size_t PlayerCount() const;

private:
    using Cache = std::shared_ptr<PlayCache>;
    void execute(const SubEventDataArg& argument, const SubSoundEvent& action, const std::string& eventName,
                 const Container& element, const Place& parent);
    void ExecuteSoundByType(ExecuteSoundType type, const SubEventDataArg& argument, const SubSoundEvent& action,
                            const std::string& eventName, const Container& element, const Place& parent);
    void play(const SubEventDataArg& argument, const std::string& eventName, const Container& element,
              const Place& parent);
    bool isRefused(const SubSoundEvent& action) const;
    bool isBusy(const ContainerTreeElement& element, float seconds) const;
    Player PlaySoundAndRegister(const SubEventDataArg& argument, const std::string& eventName, const Container& element,
                                const PlayOver& parentCallBack);
    void OnPlayerOver(ContainerPlayerBase& player);

    Cache cacheOf(std::string_view eventName) const;
    Cache cacheOf(const ContainerTreeElement& element) const;  ///< the newest that plays it
    void eachPlayer(const std::function<void(ContainerPlayerBase&)>& action) const;

    std::vector<Cache> mPlayCacheList;
    GameSaveCache mGameSaveCache;
};

}
