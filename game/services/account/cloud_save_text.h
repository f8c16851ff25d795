#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/preferences.h"

namespace engine {
class Any;
}

/// The texts of the cloud save, below their ciphers. All that is read here comes from the network.
namespace zr {

/// The length of the text in four little-endian bytes, then its gzip form; the whole in Base64.
class StringCompressor {
public:
    static constexpr size_t kLongestText = 64 << 20;
    static std::string CompressString(std::string_view text);
    static std::string DecompressString(std::string_view compressed);  ///< "" when it is damaged or too long
};

enum class EPrefTypes { String, Int, Float };

/// One preference in a cloud save: "||||||key######Int######3".
struct CloudSaveEntry {
    static constexpr std::string_view keyDataSplit = "||||||", dataSplit = "######";

    std::string key;
    engine::Preferences::Value value;

    EPrefTypes type() const;
    std::string text() const;
    static std::vector<CloudSaveEntry> readAll(std::string_view save);  ///< skips those that cannot be read
};

/// A text or a whole number of a server's reply; "" for anything else.
std::string textOf(const engine::Any& value);

/// What the game-centre server answers to an upload or a download.
struct CloudReply {
    std::string code, msg;
    bool hasSave = false;
    std::string update_time, progress;  ///< of the save; `progress` is still enciphered

    bool isAccepted() const { return code == "0"; }
    static std::optional<CloudReply> read(std::string_view json);  ///< none when it has another form
};

}
