#include <cstdio>

#include "tests/playtest/command.h"

namespace playtest {

Arguments::Arguments(const std::vector<std::string>& words, std::initializer_list<std::string> switches) {
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string& word = words[i];
        if (!word.starts_with("--")) {
            plain_.push_back(word);
            continue;
        }
        if (word != "--seed" && std::ranges::find(switches, word) == switches.end())
            throw std::runtime_error("there is no switch " + word);
        if (++i == words.size()) throw std::runtime_error(word + " needs a value");
        switches_[word] = words[i];
    }
}

std::string Arguments::text(const std::string& name) const {
    const auto found = switches_.find(name);
    return found == switches_.end() ? "" : found->second;
}

double Arguments::number(const std::string& name, double otherwise) const {
    if (!switches_.contains(name)) return otherwise;
    const std::string value = text(name);
    char* end = nullptr;
    const double number = std::strtod(value.c_str(), &end);
    if (value.empty() || *end || !(number >= 0 && number < 1e15))
        throw std::runtime_error(name + " wants a number, not " + value);
    return number;
}

}

namespace {

constexpr const char* kHelp = R"(playtest: plays the packaged game as a player can. Every command takes --seed N.

  playtest levels            wins every level with a tap every 0.6 s, the first twelve with one every 1.6 s, and the
                             first stars of the first seven slots with one every 2.4 s
      --map M, --level ID, --star N   only these
      --upgraded 1           with the kitchen items that were recommended before the level
      --pace SECONDS         between two taps
  playtest journey           a new player, from the first launch to the last box; once more with a tap every 2.2 s, and
                             once killed in every step of the lessons of the diner and the map, there also while an
                             event's gift is waiting
      --until SLOT           only until this slot is won
      --kills 0|1            only one journey, without or with the kills
      --pace SECONDS         between two taps
      --visit N              plays N levels at a time, 12 a day
      --saves FOLDER         keeps a save of each slot there
  playtest pace              how lively the levels are, and how many are won with a tap every 1, 1.4 and 1.8 s
      --map M, --level ID, --star N   only these
      --upgraded 0|1|2       without upgrades, with the kitchen items that were recommended, with all of them
      --paces S,S            other seconds between two taps
      --out FILE             a JSON line for every play
  playtest monkey            taps, drags, kills, sets the clock and buys at random, and watches that the game bears it
      --runs N, --minutes M  so many games, each so long in game time, from saves all along the journey
      --saves FOLDER         those of an earlier journey; without them it travels first
      --slot N               only from the save before this slot
  playtest pictures FOLDER   checks every screen in three shapes and eight languages, and writes it as PNG
      --tour NAME            only the tours whose name begins so
      --variant NAME         only this one, with its pictures: English, German …, 20x9, 4x3
)";

}

int main(int count, char** arguments) {
    const std::map<std::string, int (*)(const std::vector<std::string>&)> commands{{"levels", playtest::levels},
                                                                                   {"journey", playtest::journey},
                                                                                   {"monkey", playtest::monkey},
                                                                                   {"pace", playtest::pace},
                                                                                   {"pictures", playtest::pictures}};
    const auto command = count > 1 ? commands.find(arguments[1]) : commands.end();
    if (command == commands.end()) {
        std::fputs(kHelp, stderr);
        return 2;
    }
    try {
        return command->second({arguments + 2, arguments + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "playtest: %s\n", error.what());
        return 2;
    }
}
