#pragma once
#include <string>
#include <string_view>

#include "tools/content/sound/synth.h"

/// Music written as text, a `*.tune` file in content/sounds/:
///
///     tempo 104                    quarters a minute; also: `beats 3` for a waltz, `swing 0.15`
///     part lead marimba level -3 pan 0.2 room 0.3 octave 1
///     section verse
///       chords C Am7 | F G7
///       lead   e5 - [g5 a5] . | c6 - - -
///     form verse verse bridge      ends where it began: the whole is a loop
///
/// A bar is divided evenly among its words, and so is what stands in [ ]. A word is a note like `c#5`, `.` for silence,
/// `-` to hold on, or a tone of the chord: `1` its lowest, `2` the next … and `*` all of them; `r`, `t`, `f`, `s` are
/// its root, third, fifth and the tone above in the bass, which begins each chord with its root, or with the `E` of
/// `C/E`. What is held while the chord changes moves on with it. `!` behind it is loud, `,` soft. A drum knows only `x`.
/// A line with fewer bars than the section repeats.
namespace content {

/// Throws std::runtime_error that names the line.
synth::Mix playTune(std::string_view text, uint32_t seed);

}
