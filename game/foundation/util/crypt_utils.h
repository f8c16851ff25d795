#pragma once
#include <string>

#include "game/prelude.h"

namespace TAMSOR {

/// Digests and ciphers for strings. Wrong lengths of key or IV, and texts that were not made with them, throw.
class CryptUtils {
public:
    enum class EncryptType { C = 1, T, N };  ///< triple DES, AES, none

    static constexpr std::array<uint32_t, 256> crcTable = [] {  ///< for checksums as in zip files
        std::array<uint32_t, 256> table{};
        for (uint32_t i = 0; i < 256; ++i) {
            table[i] = i;
            for (int bit = 0; bit < 8; ++bit) table[i] = (table[i] >> 1) ^ (table[i] & 1 ? 0xEDB88320u : 0);
        }
        return table;
    }();

    static inline engine::Static<std::string> lastMd5Value;  ///< what the latest `MD5Thread` answered

    static std::string Md5(const std::string& bytes);  ///< 32 digits in upper case; texts count as UTF-8

    /// The library's own key and vector, for triple DES. They hide a text from a glance, no more.
    static constexpr const char *kDefaultKey = "copper-ladle-library-key", *kDefaultVector = "31415926";

    static std::string Encrypt(const std::string& content, const std::string& pw = kDefaultKey,
                               const std::string& iv = kDefaultVector, EncryptType type = EncryptType::C);
    static std::string Decrypt(const std::string& content, const std::string& pw = kDefaultKey,
                               const std::string& iv = kDefaultVector, EncryptType type = EncryptType::C);
};

}
