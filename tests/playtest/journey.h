#pragma once
#include "tests/playtest/jobs.h"

namespace playtest {

/// A new player travels the whole world. `saves` then holds a save for each slot by its number; 0 is before the launch.
Job wholeJourney(const std::string& saves, uint64_t seed);

}
