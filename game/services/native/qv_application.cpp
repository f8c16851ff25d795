/*
 * Receives host messages by name and passes them on to TSNative or the handlers. It also notes
 * when each frame starts and drives the watermark step of the screen capture at its end.
 */
#include "game/services/native/qv_application.h"

#include "engine/app/machine_clock.h"
#include "game/services/native/ts_capture_helper.h"
#include "game/services/native/ts_native.h"

namespace zr {

namespace {
engine::Static<Ref<QVApplication>> receiver;
}

Ref<QVApplication> QVApplication::AppInstance() { return *receiver; }

void QVApplication::fields(engine::Fields& f) {
    engine::Component::fields(f);
    // The host addresses these methods by their text names, so the strings must stay as the host
    // sends them.
    f.message("Native_Callback", &QVApplication::Native_Callback);
    f.message("ApplicationDidEnterBackground", &QVApplication::ApplicationDidEnterBackground);
    f.message("ApplicationWillEnterForeground", &QVApplication::ApplicationWillEnterForeground);
}

void QVApplication::Native_Callback(const std::string& message) { TSNative::Instance()->Native_Callback(message); }
// Measures from the time stored by onFrame, so it means something only after that has run in the
// current frame.
bool QVApplication::Busy() const { return engine::machineSeconds() - RealTimeAtFrameStartSinceStartup > 0.016; }

void QVApplication::onAwake() {
    object()->setName("_TSLibraryVesta_");
    SuperOnAwake();
}
void QVApplication::SuperOnAwake() {
    // A second instance destroys its own object and leaves the first as receiver.
    if (*receiver) {
        engine::logError("There can be only one QVApplication; this object will be destroyed.");
        engine::destroy(Ref(object()));
        return;
    }
    *receiver = this;
    // Keeps the object when pages change, so messages still find it.
    engine::keep(object());
}
void QVApplication::onFrame() { RealTimeAtFrameStartSinceStartup = engine::machineSeconds(); }
void QVApplication::onLateFrame() { TSCaptureHelper::AppendWatermarkStep(); }

}
