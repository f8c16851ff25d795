#include "backstage/cipher.h"

#include "engine/data/digest.h"

namespace backstage {

namespace {
constexpr uint8_t kMasks[] = {0x69, 0x96};  // for bytes at even and at odd places

std::string masked(std::string text) {
    for (size_t i = 0; i < text.size(); ++i) text[i] = char(uint8_t(text[i]) ^ kMasks[i % 2]);
    return text;
}
}

std::string encipher(std::string_view plain, std::string_view key, std::string_view vector) {
    return engine::base64(engine::aesEncrypt(masked(std::string(plain)), key, vector).value_or(""));
}
std::string decipher(std::string_view secret, std::string_view key, std::string_view vector) {
    const auto bytes = engine::fromBase64(secret);
    const auto plain = bytes ? engine::aesDecrypt(*bytes, key, vector) : std::nullopt;
    return plain ? masked(*plain) : "";
}

}
