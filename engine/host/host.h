#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

using HostArgument = std::variant<int, std::string>;

/// The program around the game: adverts, billing, sign-in, the device. On a phone it is the app's Java side; here a
/// local one stands in, and tests bring their own. It answers later, by messages to objects of the scene.
class Host {
public:
    virtual ~Host() = default;
    /// A static method of one of its classes. An unknown one is an error line and an empty answer, never an exception.
    virtual std::string callStatic(std::string_view className, std::string_view method,
                                   const std::vector<HostArgument>& arguments) = 0;
    /// A method of the object that `getter` of the running activity returns ("getIabHelper"); empty when there is none.
    virtual std::string callObject(std::string_view getter, std::string_view method,
                                   const std::vector<HostArgument>& arguments) = 0;
    virtual bool hasActivity() const { return true; }
    virtual void step(double /*seconds*/) {}  ///< once per frame
};

Host& host();  ///< one that knows no class until the game's start sets another

/// Sends a message to an active scene object by name, from any thread. It arrives at the start of a later frame, in
/// order.
void sendFromHost(std::string object, std::string method, std::string text);
/// Runs `call` on the main thread at the start of a later frame, in order; from any thread.
void post(std::function<void()> call);

enum class Reachability { NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork };
enum class SystemLanguage {
    Chinese = 6,
    English = 10,
    French = 14,
    German = 15,
    Japanese = 22,
    Korean = 23,
    Portuguese = 28,
    Spanish = 34,
    ChineseSimplified = 40,
    ChineseTraditional = 41,
    Unknown = 42
};

/// What the game may ask about the machine. One record, set from outside.
struct Device {
    std::string applicationVersion = "1.0.0";
    std::string applicationId;
    bool builtApplication = true;
    SystemLanguage language = SystemLanguage::English;
    Reachability reachability = Reachability::ReachableViaLocalAreaNetwork;  ///< a setting, never found out
    std::string id = "local-device", model = "desktop", system = "Linux", graphics = "software";
    std::string graphicsApi = "SDL", graphicsVersion = "2", processor = "x86_64";
    int memoryMegabytes = 4096, graphicsMegabytes = 512, maxTextureSize = 4096, shaderLevel = 0;
    std::vector<int> textureFormats{4};          ///< codes of those that the graphics card takes, in ascending order
    int screenWidth = 1280, screenHeight = 720;  ///< the true screen
    std::string clipboard;
};
Device& device();

}

#include "engine/data/fields.h"
namespace engine {
ENGINE_ENUM(Reachability, NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork)
ENGINE_ENUM(SystemLanguage, Chinese, English, French, German, Japanese, Korean, Portuguese, Spanish, ChineseSimplified,
            ChineseTraditional, Unknown)
}
