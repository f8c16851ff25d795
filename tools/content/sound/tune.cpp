#include "tools/content/sound/tune.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <stdexcept>
#include <utility>

#include "engine/core/text.h"

namespace content {

using engine::concat;

namespace {

constexpr double kMoment = 1e-6;    // of a bar; what is closer together happens at once
constexpr double kRoomSize = 0.45;  // a parlour rather than a hall

using Words = std::vector<std::string>;

struct Step {
    double at = 0, length = 1;  // in bars
    std::string word;
};
using Bar = std::vector<Step>;

struct Part {
    std::string name, instrument;
    double level = 0, pan = 0, room = 0, octave = 0, strum = 0, ring = 1, legato = 0.92;
};
struct Section {
    std::vector<Bar> chords;
    std::map<std::string, std::vector<Bar>> lines;
};

Words wordsOf(std::string_view line) {
    Words words;
    std::string word;
    for (const char c : line) {
        const bool alone = c == '[' || c == ']' || c == '|';
        if ((alone || c == ' ' || c == '\t') && !word.empty()) words.push_back(std::exchange(word, ""));
        if (alone)
            words.emplace_back(1, c);
        else if (c != ' ' && c != '\t')
            word += c;
    }
    if (!word.empty()) words.push_back(word);
    return words;
}

/// Divides the room from `at` on evenly among the words up to the closing one.
void divide(const Words& words, size_t& i, double at, double length, Bar& bar) {
    std::vector<size_t> starts;
    const size_t first = i;
    for (int depth = 0; i < words.size() && (depth || (words[i] != "]" && words[i] != "|")); ++i) {
        if (!depth) starts.push_back(i);
        if (words[i] == "[") ++depth;
        if (words[i] == "]") --depth;
    }
    const double each = length / double(std::max<size_t>(1, starts.size()));
    for (size_t k = 0; k < starts.size(); ++k) {
        size_t word = starts[k];
        const double start = at + each * double(k);
        if (words[word] == "[")
            divide(words, ++word, start, each, bar);
        else if (words[word] == "-" && !bar.empty())
            bar.back().length += each;
        else
            bar.push_back({start, each, words[word]});
    }
    if (first == i) bar.push_back({at, length, "."});
}

std::vector<Bar> barsOf(const Words& words) {
    std::vector<Bar> bars;
    for (size_t i = 0; i < words.size(); ++i) {
        Bar bar;
        divide(words, i, 0, 1, bar);
        if (bar[0].word == "-" && !bars.empty()) {  // held over from the bar before
            bars.back().back().length += bar[0].length;
            bar[0].word = ".";
        }
        bars.push_back(std::move(bar));
    }
    return bars;
}

struct Chord {
    int root = 0, bass = 0;  // half tones above c
    std::vector<int> tones;  // above the root
};

Chord chordOf(const std::string& name) {
    static const std::map<std::string, std::vector<int>> kinds{
        {"", {0, 4, 7}},          {"m", {0, 3, 7}},       {"7", {0, 4, 7, 10}},    {"m7", {0, 3, 7, 10}},
        {"maj7", {0, 4, 7, 11}},  {"6", {0, 4, 7, 9}},    {"m6", {0, 3, 7, 9}},    {"9", {0, 4, 10, 14}},
        {"maj9", {0, 4, 11, 14}}, {"m9", {0, 3, 10, 14}}, {"sus4", {0, 5, 7}},     {"7sus4", {0, 5, 7, 10}},
        {"add9", {0, 4, 7, 14}},  {"dim", {0, 3, 6}},     {"m7b5", {0, 3, 6, 10}}, {"dim7", {0, 3, 6, 9}},
        {"aug", {0, 4, 8}},       {"7b9", {0, 4, 10, 13}}};
    auto half = [&](std::string_view text) {
        constexpr std::string_view kNames = "C D EF G A B";
        const size_t at = text.empty() ? std::string_view::npos : kNames.find(text[0]);
        if (at == std::string_view::npos) throw std::runtime_error(concat("there is no chord ", name));
        return (int(at) + (text.size() > 1 ? (text[1] == '#') - (text[1] == 'b') : 0) + 12) % 12;
    };
    const size_t slash = name.find('/');
    const std::string chord = name.substr(0, slash);
    const size_t kind = chord.size() > 1 && (chord[1] == '#' || chord[1] == 'b') ? 2 : 1;
    const auto tones = kinds.find(chord.size() > kind ? chord.substr(kind) : "");
    if (tones == kinds.end()) throw std::runtime_error(concat("there is no chord ", name));
    Chord result{half(chord), half(chord), tones->second};
    if (slash != std::string::npos) result.bass = half(name.substr(slash + 1));
    return result;
}

double hertz(int midi) { return 440 * std::exp2((midi - 69) / 12.0); }

/// The tones of a chord around e4, close together: neighbouring chords move as little as possible.
std::vector<int> voicing(const Chord& chord) {
    std::vector<int> tones;
    for (const int tone : chord.tones) tones.push_back(57 + ((chord.root + tone - 57) % 12 + 12) % 12);
    std::ranges::sort(tones);
    return tones;
}

class Tune {
public:
    Tune(std::string_view text, uint32_t seed) : chance_(seed) {
        int number = 0;
        for (const std::string& line : engine::split(text, "\n")) {
            ++number;
            try {
                read(wordsOf(line.substr(0, line.find("//"))));
            } catch (const std::exception& error) {
                throw std::runtime_error(concat("line ", number, ": ", error.what()));
            }
        }
        if (form_.empty()) throw std::runtime_error("it has no form");
    }

    synth::Mix play() {
        size_t bars = 0;
        for (const std::string& name : form_) bars += length(sections_.at(name));
        const double bar = beats_ * 60 / tempo_, whole = double(bars) * bar;
        synth::Mix all(whole, true), echoing(whole, true);
        for (const Part& part : parts_) {
            size_t first = 0;
            for (const std::string& name : form_) {
                const Section& section = sections_.at(name);
                if (const auto line = section.lines.find(part.name); line != section.lines.end())
                    for (size_t i = 0; i < length(section); ++i)
                        for (const Step& step : played(section, i, line->second[i % line->second.size()]))
                            sound(all, echoing, part, step, section, i, double(first + i) * bar, bar);
                first += length(section);
            }
        }
        all.room(echoing, kRoomSize, 1);
        all.keepBetween(35, 13000);
        return all;
    }

private:
    static size_t length(const Section& section) {
        size_t bars = section.chords.size();
        for (const auto& [name, line] : section.lines) bars = std::max(bars, line.size());
        return bars;
    }

    void read(const Words& words) {
        if (words.empty()) return;
        auto number = [&](size_t i) {
            const auto value = i < words.size() ? engine::tryParseDouble(words[i]) : std::nullopt;
            if (!value) throw std::runtime_error(concat("expected a number behind \"", words[i - 1], "\""));
            return *value;
        };
        const std::string& first = words[0];
        if (first == "tempo")
            tempo_ = number(1);
        else if (first == "beats")
            beats_ = number(1);
        else if (first == "swing")
            swing_ = number(1);
        else if (first == "part") {
            if (words.size() < 3 || !synth::isInstrument(words[2]))
                throw std::runtime_error("expected a name and an instrument");
            Part part{words[1], words[2]};
            const std::map<std::string, double Part::*> settings{
                {"level", &Part::level}, {"pan", &Part::pan},   {"room", &Part::room},    {"octave", &Part::octave},
                {"strum", &Part::strum}, {"ring", &Part::ring}, {"legato", &Part::legato}};
            for (size_t i = 3; i < words.size(); i += 2) {
                const auto setting = settings.find(words[i]);
                if (setting == settings.end()) throw std::runtime_error(concat("a part has no \"", words[i], "\""));
                part.*setting->second = number(i + 1);
            }
            parts_.push_back(part);
        } else if (first == "section") {
            if (words.size() != 2) throw std::runtime_error("expected a name");
            section_ = &sections_[words[1]];
        } else if (first == "form") {
            form_.assign(words.begin() + 1, words.end());
            for (const std::string& name : form_)
                if (!sections_.contains(name)) throw std::runtime_error(concat("there is no section ", name));
        } else {
            const bool known = first == "chords" || std::ranges::find(parts_, first, &Part::name) != parts_.end();
            if (!known || !section_) throw std::runtime_error(concat("there is no part ", first));
            (first == "chords" ? section_->chords : section_->lines[first]) =
                barsOf(Words(words.begin() + 1, words.end()));
        }
    }

    /// Times are bars from the beginning of the section.
    static const std::string& chordAt(const Section& section, double time) {
        if (section.chords.empty()) throw std::runtime_error("a section without chords has no tones of a chord");
        const auto bar = size_t(time + kMoment);
        const Step* now = nullptr;
        for (const Step& step : section.chords[bar % section.chords.size()])
            if (double(bar) + step.at <= time + kMoment) now = &step;
        return now->word;
    }
    static bool beginsChord(const Section& section, double time) {
        return time < kMoment || chordAt(section, time) != chordAt(section, time - 2 * kMoment);
    }

    /// A tone of the chord that is held while the chord changes moves on with it.
    static Bar played(const Section& section, size_t bar, const Bar& written) {
        if (section.chords.empty()) return written;
        Bar steps;
        for (Step step : written) {
            const std::string note = step.word.substr(0, step.word.find_first_of("!,"));
            const bool followsChord = note != "." && note != "x" && !synth::pitch(note);
            for (size_t ahead = 0; followsChord && double(ahead) < step.at + step.length; ++ahead)
                for (const Step& chord : section.chords[(bar + ahead) % section.chords.size()]) {
                    const double at = double(ahead) + chord.at, rest = step.at + step.length - at;
                    if (at < step.at + kMoment || rest < kMoment || !beginsChord(section, double(bar) + at)) continue;
                    steps.push_back({step.at, at - step.at, step.word});
                    step = {at, rest, step.word};
                }
            steps.push_back(step);
        }
        return steps;
    }

    void sound(synth::Mix& all, synth::Mix& echoing, const Part& part, const Step& step, const Section& section,
               size_t bar, double start, double barSeconds) {
        std::string word = step.word;
        if (word == ".") return;
        double loud = 0.62;
        for (; word.size() > 1 && (word.back() == '!' || word.back() == ','); word.pop_back())
            loud += word.back() == '!' ? 0.3 : -0.28;
        if (step.at == 0) loud += 0.06;
        loud = std::clamp(chance_.around(loud, 0.07), 0.1, 1.0);
        const double gain = std::pow(10, (part.level + (loud - 1) * 14) / 20);

        // Every second eighth comes a little late, and nobody plays like a clock.
        const double eighth = step.at * beats_ * 2, off = std::abs(eighth - std::round(eighth));
        const bool late = off < 0.01 && int(std::lround(eighth)) % 2 == 1;
        const double at = start + step.at * barSeconds + (late ? swing_ * 30 / tempo_ : 0) + chance_.around(0, 0.004);
        const double length = step.length * barSeconds * part.legato;

        auto put = [&](const synth::Wave& wave, double when, double pan) {
            pan = std::clamp(pan, -1.0, 1.0);
            all.add(wave, when, gain, pan);
            if (part.room > 0) echoing.add(wave, when, gain * part.room, pan);
        };
        if (synth::isDrum(part.instrument)) {
            if (word != "x") throw std::runtime_error(concat("a drum knows only x, not ", word));
            return put(synth::play(part.instrument, {.length = length, .loud = loud}, chance_), at, part.pan);
        }
        int delay = 0;
        for (const double hz : tones(word, section, double(bar) + step.at)) {
            const synth::Note note{hz * std::exp2(part.octave), length, loud, part.ring};
            put(synth::play(part.instrument, note, chance_), at + part.strum * delay++, chance_.around(part.pan, 0.06));
        }
    }

    std::vector<double> tones(const std::string& word, const Section& section, double time) const {
        if (const double hz = synth::pitch(word)) return {hz};
        const Chord chord = chordOf(chordAt(section, time));
        const std::vector<int> close = voicing(chord);
        if (word == "*") {
            std::vector<double> all;
            for (const int tone : close) all.push_back(hertz(tone));
            return all;
        }
        if (const auto number = engine::tryParseInt(word); number && *number > 0) {
            const int index = *number - 1, count = int(close.size());
            return {hertz(close[index % count] + 12 * (index / count))};
        }
        const int low = 40 + ((chord.bass - 40) % 12 + 12) % 12;  // from the lowest string of a bass upwards
        auto above = [&](int tone) { return (chord.root + tone - chord.bass + 12) % 12; };  // C/E goes on to g, not b
        const std::map<std::string, int> steps{
            {"r", 0},
            {"t", above(chord.tones[1])},
            {"f", above(chord.tones.size() > 2 && chord.tones[2] <= 8 ? chord.tones[2] : 7)},
            {"s", chord.tones.size() > 3 ? above(chord.tones[3]) : 12}};
        const auto known = steps.find(word);
        if (known == steps.end()) throw std::runtime_error(concat("there is no note ", word));
        // The bass leads each chord in: a repeated line may only come to its fifth when the chord stays.
        return {hertz(low + (beginsChord(section, time) ? 0 : known->second))};
    }

    double tempo_ = 100, beats_ = 4, swing_ = 0;
    std::vector<Part> parts_;
    std::map<std::string, Section> sections_;
    Section* section_ = nullptr;
    Words form_;
    mutable synth::Chance chance_;
};

}

synth::Mix playTune(std::string_view text, uint32_t seed) { return Tune(text, seed).play(); }

}
