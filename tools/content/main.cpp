#include <cstdio>
#include <cstring>

#include "engine/engine.h"
#include "game/game.h"
#include "tools/content/build.h"
#include "tools/content/bundles.h"
#include "tools/content/render.h"

namespace {

constexpr const char* kHelp = R"(content-tool: makes the game's packaged resources

  content-tool build SOURCE TARGET   builds what changed, then checks everything
  content-tool bundle TARGET OTHER   makes the bundled form of a built package
  content-tool check TARGET          only checks: every table, template, scene, reference, text and picture
)";

int check(const std::string& target, content::Report& report) {
    engine::Setup setup = zr::baseSetup();
    setup.content = {target};
    engine::App app(std::move(setup));
    engine::listenToLog([&](const engine::LogLine& line) {
        if (line.level == engine::LogLevel::Exception) report.error("check", line.text);
    });
    content::checkTables(report);
    content::checkTemplates(report);
    content::checkArt(report);
    content::checkSounds(report);
    if (report.errors())
        std::fprintf(stderr, "content: %d faults (when no source has changed, delete %s: it is then made anew)\n",
                     report.errors(), target.c_str());
    return report.errors() ? 1 : 0;
}

int build(const std::string& source, const std::string& target) {
    content::Report report;
    content::Build build{source, target, report, {}};
    content::copyFiles(build);
    content::buildTables(build);
    content::buildArt(build);
    content::buildSounds(build);
    build.removeStale();
    return check(target, report);
}

int run(const std::vector<std::string>& words) {
    engine::setLogOutput(false);  // the report says what is wrong, and says it once
    if (words.size() == 3 && words[0] == "build") return build(words[1], words[2]);
    if (words.size() == 3 && words[0] == "bundle") {
        content::Report report;
        return content::bundle(words[1], words[2], report);
    }
    if (!words.empty() && words[0] == "render") return content::render({words.begin() + 1, words.end()});
    content::Report report;
    if (words.size() == 2 && (words[0] == "check" || words[0] == "--check")) return check(words[1], report);
    std::fputs(kHelp, stderr);
    std::fputs(content::kRenderHelp, stderr);
    return 2;
}

}

int main(int count, char** arguments) {
    try {
        return run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "content: %s\n", error.what());
        return 1;
    }
}
