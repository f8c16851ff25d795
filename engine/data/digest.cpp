/*
 * Wraps OpenSSL and zlib for hashes, checksums, base64, AES and gzip, taking and returning whole
 * byte strings. Each function sizes its buffer for the largest possible output, or grows it piece
 * by piece, and cuts it to the length that the library reports. The decoding side and both AES
 * directions answer failure with an empty optional, so an empty string remains a valid result.
 */
#include "engine/data/digest.h"

#include <openssl/evp.h>
#include <zlib.h>

#include <memory>

namespace engine {

std::string md5(std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_md5(), nullptr);
    std::string text;
    for (unsigned i = 0; i < length; ++i)
        (text += "0123456789ABCDEF"[digest[i] >> 4]) += "0123456789ABCDEF"[digest[i] & 15];
    return text;
}

uint32_t crc32(std::string_view bytes, uint32_t before) {
    // The leading :: reaches zlib's function instead of calling this one again. Passing an earlier
    // result as before continues it: crc32("b", crc32("a")) equals crc32("ab").
    return uint32_t(::crc32(before, reinterpret_cast<const Bytef*>(bytes.data()), uInt(bytes.size())));
}

std::string base64(std::string_view bytes) {
    // Four characters for every three bytes begun, plus one for the terminating zero that
    // EVP_EncodeBlock writes: 4 bytes need 9 here, and the resize below leaves 8.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    const int length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                       reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()));
    text.resize(size_t(length));
    return text;
}

std::optional<std::string> fromBase64(std::string_view text) {
    if (text.empty()) return "";
    if (text.size() % 4) return std::nullopt;
    std::string bytes(text.size() / 4 * 3 + 1, '\0');
    const int length = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                                       reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
    if (length < 0) return std::nullopt;
    // EVP_DecodeBlock counts padding as decoded zero bytes: "TQ==" reports 3, of which only 1 is
    // content.
    const size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    bytes.resize(size_t(length) - padding);
    return bytes;
}

namespace {
std::optional<std::string> aes(std::string_view bytes, std::string_view key, std::string_view iv, bool encrypt) {
    const EVP_CIPHER* cipher = key.size() == 16   ? EVP_aes_128_cbc()
                               : key.size() == 24 ? EVP_aes_192_cbc()
                               : key.size() == 32 ? EVP_aes_256_cbc()
                                                  : nullptr;
    // OpenSSL takes key and IV as bare pointers and reads as many bytes as the cipher wants, so
    // their lengths must be settled before the call.
    if (!cipher || iv.size() != 16) return std::nullopt;
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    auto raw = [](std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); };
    // Room for two more blocks of 16: padding adds up to one whole block, so 16 plain bytes become
    // 32.
    std::string result(bytes.size() + 32, '\0');
    auto* out = reinterpret_cast<unsigned char*>(result.data());
    int length = 0, rest = 0;
    // The final step writes behind what the update wrote. When decrypting, it is also the one that
    // fails on bad padding or an incomplete last block.
    if (!EVP_CipherInit_ex(context.get(), cipher, nullptr, raw(key), raw(iv), encrypt) ||
        !EVP_CipherUpdate(context.get(), out, &length, raw(bytes), int(bytes.size())) ||
        !EVP_CipherFinal_ex(context.get(), out + length, &rest))
        return std::nullopt;
    result.resize(size_t(length + rest));
    return result;
}
}

std::optional<std::string> aesEncrypt(std::string_view plain, std::string_view key, std::string_view iv) {
    return aes(plain, key, iv, true);
}
std::optional<std::string> aesDecrypt(std::string_view secret, std::string_view key, std::string_view iv) {
    return aes(secret, key, iv, false);
}

std::string gzip(std::string_view bytes) {
    z_stream z{};
    // 15 is the largest window; adding 16 makes zlib write a gzip header and trailer instead of
    // its own.
    deflateInit2(&z, Z_DEFAULT_COMPRESSION, Z_DEFLATED, 15 + 16, 8, Z_DEFAULT_STRATEGY);
    // deflateBound covers the worst case, so that a single deflate call with Z_FINISH can take all
    // the input.
    std::string result(deflateBound(&z, uLong(bytes.size())) + 32, '\0');
    z.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    z.avail_in = uInt(bytes.size());
    z.next_out = reinterpret_cast<Bytef*>(result.data());
    z.avail_out = uInt(result.size());
    deflate(&z, Z_FINISH);
    result.resize(z.total_out);
    deflateEnd(&z);
    return result;
}

std::optional<std::string> gunzip(std::string_view bytes, size_t limit) {
    z_stream z{};
    if (inflateInit2(&z, 15 + 16) != Z_OK) return std::nullopt;
    z.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    z.avail_in = uInt(bytes.size());
    std::string result;
    int state = Z_OK;
    // Ends at the end of the stream or at the first error. Input that is cut short ends it too,
    // since inflate reports Z_BUF_ERROR once it can make no progress.
    while (state == Z_OK) {
        char piece[1 << 16];
        z.next_out = reinterpret_cast<Bytef*>(piece);
        z.avail_out = sizeof piece;
        state = inflate(&z, Z_NO_FLUSH);
        result.append(piece, sizeof piece - z.avail_out);
        // Checked after each piece, so the text outgrows limit by at most 64 KiB before it is
        // given up. This also overrides a stream that ended within the same piece.
        if (result.size() > limit) state = Z_BUF_ERROR;
    }
    inflateEnd(&z);
    if (state != Z_STREAM_END) return std::nullopt;
    return result;
}

}
