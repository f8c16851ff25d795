#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string md5(std::string_view bytes);  ///< upper-case hexadecimal
uint32_t crc32(std::string_view bytes, uint32_t before = 0);
std::string base64(std::string_view bytes);
std::optional<std::string> fromBase64(std::string_view text);

/// AES in CBC mode with PKCS #7 padding; the length of the key (16, 24, 32) chooses the variant. None when key, IV
/// or content have a wrong length, or the padding shows a wrong key.
std::optional<std::string> aesEncrypt(std::string_view plain, std::string_view key, std::string_view iv);
std::optional<std::string> aesDecrypt(std::string_view secret, std::string_view key, std::string_view iv);

std::string gzip(std::string_view bytes);
/// None when the bytes are damaged or would grow beyond `limit`.
std::optional<std::string> gunzip(std::string_view bytes, size_t limit = 64 << 20);

}
