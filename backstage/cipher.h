#pragma once
#include <string>
#include <string_view>

namespace backstage {

/// Texts as the game's cloud saves travel: masked, AES, Base64. Both ends must agree on every step.
std::string encipher(std::string_view plain, std::string_view key, std::string_view vector);
std::string decipher(std::string_view secret, std::string_view key, std::string_view vector);  ///< "" when damaged

}
