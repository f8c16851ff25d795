#pragma once
#include <string_view>

#include "tests/support/test_game.h"

namespace playtest {

/// A language, or a shape of the screen, that players have.
struct Variant {
    std::string_view name;
    engine::SystemLanguage language = engine::SystemLanguage::English;
    int width = 1280, height = 720;

    TestGame::Options of(TestGame::Options game) const {
        game.language = language;
        game.windowWidth = width;
        game.windowHeight = height;
        return game;
    }
};

inline constexpr Variant kVariants[] = {{"English"},
                                        {"20x9", engine::SystemLanguage::English, 1600, 720},
                                        {"4x3", engine::SystemLanguage::English, 1024, 768},
                                        {"German", engine::SystemLanguage::German},
                                        {"French", engine::SystemLanguage::French},
                                        {"Spanish", engine::SystemLanguage::Spanish},
                                        {"Portuguese", engine::SystemLanguage::Portuguese},
                                        {"Japanese", engine::SystemLanguage::Japanese},
                                        {"Korean", engine::SystemLanguage::Korean},
                                        {"ChineseTraditional", engine::SystemLanguage::ChineseTraditional}};

}
