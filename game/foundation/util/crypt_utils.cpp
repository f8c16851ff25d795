/*
 * Encrypts and decrypts strings with triple DES or AES, and passes digests on to the engine.
 * Encryption masks the text, enciphers it and writes base64; decryption undoes these steps in
 * reverse order. Helpers report failure as an empty optional, which `need` turns into an
 * exception.
 */
#include "game/foundation/util/crypt_utils.h"

#include <openssl/evp.h>

#include "engine/data/digest.h"

namespace TAMSOR {

namespace {

constexpr uint8_t kDesMasks[] = {0x5A, 0x3C}, kAesMasks[] = {0x69, 0x96};

std::string masked(std::string bytes, const uint8_t (&masks)[2]) {
    // XOR with the same mask restores the byte, so one function serves both directions. With
    // `kDesMasks`, 0x41 0x42 becomes 0x1B 0x7E, and a second pass gives 0x41 0x42 again.
    for (size_t i = 0; i < bytes.size(); ++i) bytes[i] = char(uint8_t(bytes[i]) ^ masks[i % 2]);
    return bytes;
}

std::string need(std::optional<std::string> result) {
    if (!result) throw std::invalid_argument("the key, its vector or the text do not fit");
    return *std::move(result);
}

std::optional<std::string> tripleDes(std::string_view bytes, std::string key, std::string_view vector, bool encrypt) {
    if (key.size() == 16) key += key.substr(0, 8);  // two keys: the first one closes too
    if (key.size() != 24 || vector.size() != 8) return std::nullopt;
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    auto raw = [](auto& text) { return reinterpret_cast<const unsigned char*>(text.data()); };
    // Padding adds 1 to 8 bytes when encrypting: 5 bytes become 8, and 8 become 16. One spare
    // block is therefore enough.
    std::string result(bytes.size() + 8, '\0');
    auto* out = reinterpret_cast<unsigned char*>(result.data());
    int length = 0, rest = 0;
    if (!EVP_CipherInit_ex(context.get(), EVP_des_ede3_cbc(), nullptr, raw(key), raw(vector), encrypt) ||
        !EVP_CipherUpdate(context.get(), out, &length, raw(bytes), int(bytes.size())) ||
        !EVP_CipherFinal_ex(context.get(), out + length, &rest))
        return std::nullopt;
    // Cuts the spare room off; after decryption the padding is gone too.
    result.resize(size_t(length + rest));
    return result;
}

}

std::string CryptUtils::Md5(const std::string& bytes) { return engine::md5(bytes); }

std::string CryptUtils::Encrypt(const std::string& content, const std::string& pw, const std::string& iv,
                                EncryptType type) {
    switch (type) {
        case EncryptType::C: return engine::base64(need(tripleDes(masked(content, kDesMasks), pw, iv, true)));
        case EncryptType::T: return engine::base64(need(engine::aesEncrypt(masked(content, kAesMasks), pw, iv)));
        case EncryptType::N: return content;
    }
    return "";
}

std::string CryptUtils::Decrypt(const std::string& content, const std::string& pw, const std::string& iv,
                                EncryptType type) {
    switch (type) {
        case EncryptType::C:
            // The mask comes off last because it was applied before the cipher. The mask pair must
            // match the one in `Encrypt`.
            return masked(need(tripleDes(need(engine::fromBase64(content)), pw, iv, false)), kDesMasks);
        case EncryptType::T:
            return masked(need(engine::aesDecrypt(need(engine::fromBase64(content)), pw, iv)), kAesMasks);
        case EncryptType::N: return content;
    }
    return "";
}

}
