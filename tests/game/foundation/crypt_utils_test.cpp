/*
 * Encrypts texts and decrypts them again with the same key, vector and type, for each kind of key
 * in a table. Bad keys and unreadable secrets must throw instead of giving back a wrong text.
 */
#include "game/foundation/util/crypt_utils.h"

#include "tests/support/test_page.h"

using namespace engine;
using namespace zr;

namespace {

TEST(CryptUtils, GiveBackWhatTheyHid) {
    using TAMSOR::CryptUtils;
    struct {
        CryptUtils::EncryptType type;
        const char *key, *vector;
    } kinds[] = {{CryptUtils::EncryptType::C, "123456789012345678901234", "12345678"},
                 {CryptUtils::EncryptType::C, "1234567890123456", "12345678"},
                 {CryptUtils::EncryptType::T, "1234567890123456", "1234567890123456"}};
    for (const auto& k : kinds) {
        for (const std::string text : {"", "soup", "Crème brûlée 焼きそば"}) {
            const std::string secret = CryptUtils::Encrypt(text, k.key, k.vector, k.type);
            // Holds for the empty text too, so its secret is not empty.
            EXPECT_NE(secret, text);
            EXPECT_EQ(CryptUtils::Decrypt(secret, k.key, k.vector, k.type), text);
        }
        // Five characters fit none of the key lengths used above, 16 and 24.
        EXPECT_THROW(CryptUtils::Encrypt("soup", "short", k.vector, k.type), std::invalid_argument);
        EXPECT_THROW(CryptUtils::Decrypt("no secret", k.key, k.vector, k.type), std::invalid_argument);
    }
}

}
