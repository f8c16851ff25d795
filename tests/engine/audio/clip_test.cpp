/*
 * Checks that sound files are found by name and decoded to their very end, whether short, long or
 * compressed, and that a damaged file gives no clip. The test writes its own files with libsndfile
 * into a temporary folder, which then becomes the engine's content.
 */
#include "engine/audio/clip.h"

#include <gtest/gtest.h>
#include <sndfile.h>

#include "engine/data/files.h"
#include "tests/support/test_engine.h"
#include "tests/support/test_folder.h"

namespace {
/// A stereo ramp, so that each frame can be told from the others.
void writeRamp(const std::string& file, int format, int frames) {
    SF_INFO info{};
    info.samplerate = 22050;
    info.channels = 2;
    info.format = format;
    SNDFILE* out = sf_open(file.c_str(), SFM_WRITE, &info);
    std::vector<short> data;
    // The left channel rises while the right one mirrors it below zero. Starting over at 20,000
    // keeps the values within 16 bits: frame 20,001 holds 1 and -1.
    for (int i = 0; i < frames; ++i) data.insert(data.end(), {short(i % 20000), short(-(i % 20000))});
    // Goes in pieces of up to 4,096 frames, with two values per frame in data. Of 11,025 frames
    // the last piece holds 2,833.
    for (int at = 0; at < frames; at += 4096) sf_writef_short(out, &data[size_t(at) * 2], std::min(4096, frames - at));
    sf_close(out);
}
}

TEST(SoundClip, IsReadFromFilesShortAndLong) {
    const TestFolder temporary;
    const std::string folder = temporary;
    engine::files::makeFolders(folder);
    writeRamp(folder + "/short.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 11025);
    writeRamp(folder + "/long.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 22050 * 30);
    writeRamp(folder + "/music.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS, 22050 * 10);
    engine::files::write(folder + "/broken.wav", "RIFF and then nothing");
    TestEngine::Options options;
    options.content = {folder};
    TestEngine game(std::move(options));

    EXPECT_FALSE(engine::load<engine::SoundClip>("broken"));
    for (const auto& [name, seconds] : {std::pair("short", 0.5), {"long", 30.0}, {"music", 10.0}}) {
        const auto clip = engine::load<engine::SoundClip>(name);
        ASSERT_TRUE(clip) << name;
        EXPECT_DOUBLE_EQ(clip->length(), seconds) << name;
        for (int time = 0; time < 2; ++time) {  // dropped samples come back
            const auto samples = clip->samples();
            samples->finish();
            const int last = samples->frames() - 1;
            // Left and right alternate, so the last frame starts at 2 * last. In the long file
            // that is frame 661,499 with the value 1,499. Vorbis is lossy, so the values need only
            // be close.
            EXPECT_NEAR(samples->data()[2 * last], last % 20000, 300) << name;
            EXPECT_NEAR(samples->data()[2 * last + 1], -(last % 20000), 300) << name;
            engine::resources().freeUnused();
        }
    }
}
