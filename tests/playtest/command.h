#pragma once
#include <cstdint>
#include <initializer_list>
#include <map>
#include <string>
#include <vector>

namespace playtest {

/// The words behind a command's name. What does not fit throws std::runtime_error with a text for the user.
class Arguments {
public:
    /// Every command takes "--seed" besides its own `switches`. Each switch has one value.
    Arguments(const std::vector<std::string>& words, std::initializer_list<std::string> switches);

    const std::vector<std::string>& plain() const { return plain_; }
    std::string text(const std::string& name) const;  ///< "" when it is absent
    double number(const std::string& name, double otherwise) const;
    uint64_t seed() const { return uint64_t(number("--seed", 1)); }

private:
    std::vector<std::string> plain_;
    std::map<std::string, std::string> switches_;
};

// The commands. Each returns the program's exit code.
int journey(const std::vector<std::string>& words);
int levels(const std::vector<std::string>& words);
int monkey(const std::vector<std::string>& words);
int pace(const std::vector<std::string>& words);
int pictures(const std::vector<std::string>& words);

}
