// The program as a person starts it: what it prints, what it leaves on the disk, how it ends.
#include "app/launcher.h"

#include <sys/stat.h>

#include <csignal>
#include <filesystem>

#include "app/profile.h"
#include "engine/app/signals.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "tests/support/test_engine.h"
#include "tests/support/test_folder.h"

using namespace engine;
using namespace zr;

namespace {

using Words = std::vector<std::string>;

// Gives each test a folder of its own; start() runs the launcher on the profile in it and keeps
// what came out on the standard error stream in terminal, where said() looks.
struct Launcher : testing::Test {
    TestFolder folder;
    std::string profile = folder / "player", terminal;

    int start(Words words) {
        // The fixed options go in front, so a test can name one again behind them:
        // SaysWhenItCannotSave passes a second --profile, which has to win.
        words.insert(words.begin(), {"--headless", "--content", CONTENT_FOLDER, "--profile", profile});
        testing::internal::CaptureStderr();
        // Stands when launch() throws, so a refusal counts as exit code 1.
        int code = 1;
        std::string complaint;
        try {
            code = launch(words);
        } catch (const std::runtime_error& error) { complaint = error.what() + std::string("\n"); }
        terminal = testing::internal::GetCapturedStderr() + complaint;
        return code;
    }
    bool said(std::string_view part) const { return terminal.find(part) != std::string::npos; }
    // Reads the file afresh, so it tells what was saved and not what a running engine holds.
    int playingTime() const { return Preferences(profile + "/preferences").getInt("playingTime"); }
    ~Launcher() override {
        // Handlers belong to the whole process and would outlast the test.
        for (const int signal : {SIGHUP, SIGINT, SIGTERM}) std::signal(signal, SIG_DFL);
    }
};

TEST_F(Launcher, IsSilentWhenAllIsWellAndKeepsTwoLogs) {
    EXPECT_EQ(start({"--seconds", "3"}), 0);
    EXPECT_EQ(terminal, "");
    const std::string first = files::read(profile + "/log.txt").value_or("");
    EXPECT_NE(first, "");
    // With --verbose the log goes to the terminal as well. The second start must move the first
    // log aside before it begins its own.
    EXPECT_EQ(start({"--seconds", "3", "--verbose"}), 0);
    EXPECT_EQ(files::read(profile + "/log.txt"), terminal);
    EXPECT_EQ(files::read(profile + "/log-previous.txt"), first);
}

TEST_F(Launcher, RefusesNonsenseWithOneLine) {
    const std::pair<const char*, const char*> cases[] = {{"--seconds", "nan"},
                                                         {"--seconds", "inf"},
                                                         {"--seconds", "-1"},
                                                         {"--seconds", "soon"},
                                                         {"--now", "2026-13-45"},
                                                         {"--now", "2026-02-30"},
                                                         {"--now", "2026-12-24 25:00"},
                                                         {"--now", "2026-12-24x"},
                                                         {"--size", "0x0"},
                                                         {"--size", "1280"},
                                                         {"--seed", "1.5"},
                                                         {"--language", "Elvish"},
                                                         {"--page", "Nope"},
                                                         {"--popup", "Image"},
                                                         {"--level", "4711"},
                                                         {"--level", "8011"},
                                                         {"--content", "/proc"}};
    for (const auto& [name, value] : cases) {
        // The three seconds bound the run if a wrong value should be accepted; for --seconds the
        // later value counts.
        EXPECT_EQ(start({"--seconds", "3", name, value}), 1) << name << " " << value;
        EXPECT_TRUE(said(value)) << terminal;
        EXPECT_EQ(std::ranges::count(terminal, '\n'), 1) << terminal;
    }
    // From 1970 to 2026 there are 20,454 days, which make 1,767,225,600 seconds; seven more, times
    // 1000, give this number if the text is read as UTC.
    EXPECT_EQ(LaunchOptions::read({"--now", "2026-01-01 00:00:07"}).utcMilliseconds, 1'767'225'607'000);
}

TEST_F(Launcher, OpensTheTestersPopupsWithTheCheatSwitchOnly) {
    for (const char* popup : {"CheatSystem", "CheatAchievementSystem", "AutoJumpPop", "PopupAutoLevelInput",
                              "PopupGotoLevelInput", "PopupUUID"}) {
        EXPECT_EQ(start({"--seconds", "3", "--page", "Main", "--popup", popup}), 1) << popup;
        EXPECT_TRUE(said("--cheats")) << terminal;
    }
    EXPECT_EQ(start({"--seconds", "5", "--page", "Main", "--popup", "CheatSystem", "--cheats"}), 0);
    EXPECT_EQ(terminal, "");
}

TEST_F(Launcher, LetsTheRobotsPlayALevelAndTellsTheResult) {
    // The result goes to the standard output, which start() does not capture, so the test does it
    // around this call.
    testing::internal::CaptureStdout();
    EXPECT_EQ(start({"--level", "5011", "--autoplay", "--seconds", "70"}), 0);
    const std::string told = testing::internal::GetCapturedStdout();
    EXPECT_NE(told.find("level 5011 is won"), std::string::npos) << told;
    EXPECT_EQ(terminal, "");
    EXPECT_EQ(start({"--autoplay", "--seconds", "3"}), 1);
    EXPECT_TRUE(said("--level")) << terminal;
}

TEST_F(Launcher, FailsATimedRunThatReachedNoPage) {
    EXPECT_EQ(start({"--seconds", "0.1"}), 1);
    EXPECT_TRUE(said("page")) << terminal;
}

TEST_F(Launcher, LeavesASaveAloneThatItCannotOpen) {
    files::makeFolders(profile);
    // A pipe exists but holds no save, and a plain open for reading would wait for a writer. The
    // launcher must give up and leave it where it is.
    ASSERT_EQ(mkfifo((profile + "/preferences").c_str(), 0600), 0);
    EXPECT_EQ(start({"--seconds", "3"}), 1);
    EXPECT_TRUE(said("cannot be opened")) << terminal;
    EXPECT_TRUE(std::filesystem::is_fifo(profile + "/preferences"));
}

TEST_F(Launcher, SaysWhenItCannotSave) {
    // Makes preferences.new a folder, so no file can be written under that name.
    files::write(profile + "/preferences.new/in the way", "");
    EXPECT_EQ(start({"--seconds", "3"}), 1);
    EXPECT_TRUE(said("cannot be saved")) << terminal;
    EXPECT_EQ(start({"--seconds", "3", "--profile", "/proc/nowhere"}), 1);
    EXPECT_TRUE(said("cannot be written")) << terminal;
}

TEST_F(Launcher, RunsOneGameAtATimeOnAProfile) {
    {
        // Holds the profile until the end of the block; after that the same start succeeds.
        const Profile first(profile, false);
        EXPECT_EQ(start({"--seconds", "3"}), 1);
        EXPECT_TRUE(said("already running")) << terminal;
    }
    EXPECT_EQ(start({"--seconds", "3"}), 0);
}

TEST_F(Launcher, KeepsTheNewestLinesOfALongLog) {
    TestEngine engine;
    const Profile open(profile, false);
    for (int line = 0; line <= 3000; ++line) logInfo(std::string(1000, '.'), line);
    const std::string log = files::read(profile + "/log.txt").value_or("");
    EXPECT_LE(log.size(), Profile::kLongestLog);
    EXPECT_TRUE(log.starts_with("info: .") && log.ends_with(".3000\n"));
}

TEST_F(Launcher, SavesWhenASignalEndsIt) {
    for (const int signal : {SIGHUP, SIGINT, SIGTERM}) {
        std::signal(signal, SIG_DFL);
        TestEngine engine({.profile = profile});
        quitOnSignals();
        // A paused game has to notice the signal too.
        engine.app().setPaused(true);
        // The signal's number differs in each pass, so a value left in the profile by the pass
        // before cannot satisfy the check.
        preferences().setInt("playingTime", signal);
        std::raise(signal);
        engine.step();
        EXPECT_TRUE(engine.app().hasQuit());
        EXPECT_EQ(playingTime(), signal);
    }
}

TEST_F(Launcher, DeletesOnlyAProfileThatItMadeItself) {
    std::string mine = "/tmp/copper-ladle-run-XXXXXX", temporary;
    // mkdtemp() writes the chosen name over the six X, so mine holds the real path afterwards.
    ASSERT_TRUE(mkdtemp(mine.data()));
    TestEngine({.profile = mine}).step();
    EXPECT_TRUE(files::exists(mine));
    files::removeFolder(mine);
    {
        const TestEngine engine;
        temporary = folders().persistent;
    }
    EXPECT_FALSE(files::exists(temporary));
}

}
