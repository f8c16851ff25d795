#pragma once
#include "game/prelude.h"

namespace zr {

enum class MoreGameEvent { Show, Close, Selected };

/// Hears the messages of the program around the game: they are sent to the object "_TSLibraryVesta_", which carries
/// this. There is only ever one.
class QVApplication : public engine::Component {
public:
    static Ref<QVApplication> AppInstance();  ///< none before the first page

    engine::Handlers<> onApplicationDidEnterBackground, onApplicationWillEnterForeground;
    engine::Handlers<MoreGameEvent> onMoreGameEventCallback;

    void Native_Callback(const std::string& message);
    void ApplicationDidEnterBackground() { onApplicationDidEnterBackground(); }
    void ApplicationWillEnterForeground() { onApplicationWillEnterForeground(); }
    void OnMoreGameEvent(MoreGameEvent event) { onMoreGameEventCallback(event); }
    bool Busy() const;  ///< this frame has taken longer than a sixtieth of a second already

    void fields(engine::Fields& f) override;

protected:
    virtual void SuperOnAwake();  ///< becomes the one receiver, or goes
    virtual void SuperOnStart() { OnApplicationStart(); }
    virtual void OnApplicationStart() {}
    void onAwake() override;
    void onFirstFrame() override { SuperOnStart(); }
    void onFrame() override;
    void onLateFrame() override;

private:
    double RealTimeAtFrameStartSinceStartup = 0;
};

}
