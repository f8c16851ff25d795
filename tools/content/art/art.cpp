#include <memory>
#include <set>

#include "engine/core/text.h"
#include "engine/data/commented_json.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "tools/content/art/art_figure.h"
#include "tools/content/art/art_studio.h"
#include "tools/content/island/island_picture.h"
#include "tools/content/island/island_template.h"

namespace content {

using engine::Any;
using engine::concat;

namespace {

Any::List listOf(const engine::Border& b) { return {b.left, b.bottom, b.right, b.top}; }

void writeAtlas(const Build& build, const std::string& path, std::vector<Picture>& pictures) {
    const Bitmap sheet = pack(pictures);
    const std::string texture = path + ".png";
    Any::Map sprites;
    Any::List infos;
    for (const Picture& p : pictures) {
        const Any rect = Any::List{p.x, p.y, p.width, p.height}, pivot = Any::List{p.pivot.x, p.pivot.y};
        Any::Map sprite{{"rect", rect}}, info{{"name", p.name}, {"rect", rect}};
        if (p.border != engine::Border()) sprite["border"] = info["border"] = listOf(p.border);
        if (p.pivot != engine::Vec2(0.5f, 0.5f)) sprite["pivot"] = info["pivot"] = pivot;
        info["originWidth"] = p.width;
        info["originHeight"] = p.height;
        info["sprite"] = concat(path, "#", p.name);
        info["texture"] = texture;
        sprites[p.name] = std::move(sprite);
        infos.emplace_back(std::move(info));
    }
    const Any::Map atlas{{"texture", texture}, {"sprites", std::move(sprites)}};
    const Any::Map named{{"type", "DynamicTexture"},   {"width", sheet.width},           {"height", sheet.height},
                         {"originWidth", sheet.width}, {"originHeight", sheet.height},   {"texSizeScale", 1},
                         {"texture", texture},         {"spriteInfos", std::move(infos)}};
    build.write(texture, encode(sheet));
    build.write(path + ".atlas", engine::writeJson(atlas));
    build.write(path + ".dyn", engine::writeJson(named));
}

/// The game takes an atlas with one entry for a trimmed picture that may move its object: a lonely one gets company.
Picture blank() {
    const char* svg = R"(<svg xmlns="http://www.w3.org/2000/svg" width="2" height="2"/>)";
    return {.name = "blank", .svg = svg, .width = 2, .height = 2};
}

/// One thing to make out of a description in content/art/. It knows its files before anything is painted.
struct Job {
    std::string path;  ///< resource path without ending
    std::vector<Picture> pictures;
    std::unique_ptr<Figure> figure;
    bool isTexture = false;
    std::vector<std::string> strips;  ///< the atlases into which a panel of an island is cut

    bool isStretched() const { return pictures[0].border != engine::Border(); }
    std::vector<Picture>& all() { return figure ? figure->pictures() : pictures; }
    std::vector<std::string> outputs() const {
        if (!strips.empty()) {
            std::vector<std::string> files;
            for (const std::string& strip : strips)
                for (const char* ending : {".png", ".atlas", ".dyn"}) files.push_back(strip + ending);
            return files;
        }
        if (isTexture && isStretched()) return {path + "_picture.png", path + ".asset"};
        if (isTexture) return {path + ".png"};
        if (figure) return {path + ".png", path + ".atlas", path + ".dyn", path + ".skel"};
        return {path + ".png", path + ".atlas", path + ".dyn"};
    }
    void writeStrips(const Build& build) const {
        const int width = int(kStripWidth), height = pictures[0].height;
        for (size_t i = 0; i < strips.size(); ++i) {
            std::vector<Picture> strip{{.name = "strip", .width = width, .height = height}, blank()};
            strip[0].bitmap = pictures[0].bitmap.cut(int(i) * width, 0, width, height);
            writeAtlas(build, strips[i], strip);
        }
    }
    void write(const Build& build) {
        if (!strips.empty()) return writeStrips(build);
        if (isTexture) {
            const std::string file = outputs()[0];
            build.write(file, encode(pictures[0].bitmap));
            if (!isStretched()) return;
            const Any::List whole{0, 0, pictures[0].width, pictures[0].height};
            const Any::Map sprite{
                {"type", "Sprite"}, {"texture", file}, {"rect", whole}, {"border", listOf(pictures[0].border)}};
            build.write(outputs()[1], engine::writeJson(sprite));
            return;
        }
        if (figure) figure->share();
        writeAtlas(build, path, all());
        if (figure) build.write(path + ".skel", figure->skeleton());
    }
};

Job describe(const Any& entry, Studio& studio, Report& report, const std::string& place) {
    Job job;
    if (entry.has("figure")) {
        job.figure = std::make_unique<Figure>(entry, place, studio, report);
        job.path = job.figure->path();
    } else if (entry.has("texture")) {
        job.isTexture = true;
        job.path = entry["texture"].get<std::string>();
        job.pictures.push_back(studio.describe(job.path, entry["picture"], {}, place));
    } else if (entry.has("atlas")) {
        job.path = entry["atlas"].get<std::string>();
        for (const auto& [name, source] : entry["sprites"].map())
            job.pictures.push_back(studio.describe(name, source, entry["size"], concat(place, ": ", name)));
        if (job.pictures.size() == 1) job.pictures.push_back(blank());
    }
    if (job.path.empty()) report.error(place, "expected an \"atlas\", a \"texture\" or a \"figure\" with its path");
    return job;
}

/// Writes an island's template, and returns a job for each panel of its picture.
std::vector<Job> describeIsland(const Any& entry, Studio& studio, Build& build, const std::string& place) {
    std::vector<Job> panels;
    try {
        const IslandPlan plan(entry, IslandFacts::read(entry["island"].get<int>(), readTables(build)));
        build.update(islandTemplatePath(plan.facts.id), islandTemplate(plan));
        for (Picture& panel : drawIsland(plan, entry["drawings"], studio, place)) {
            const int first = int(panels.size()) * kStripsOfPanel;
            Job& job = panels.emplace_back(Job{.path = plan.stripAtlas(first), .pictures = {std::move(panel)}});
            for (int strip = first; strip < std::min(first + kStripsOfPanel, plan.stripCount()); ++strip)
                job.strips.push_back(plan.stripAtlas(strip));
        }
    } catch (const engine::DataError& error) { build.report.error(place, error.what()); }
    return panels;
}

}

void buildArt(Build& build) {
    const int before = build.report.errors();
    buildFonts(build);
    Studio studio(build.source + "/art", build.report);
    std::vector<Job> jobs;
    std::set<std::string> paths;
    // What paints is a source, too: after an update old pictures would not fit the templates that are made with them.
    std::vector<std::string> painters;
    for (const char* folder : {"art", "island"})
        std::ranges::move(engine::files::list(concat(build.source, "/../tools/content/", folder)),
                          std::back_inserter(painters));
    for (const std::string& file : build.sources("art")) {
        if (!file.ends_with(".json") || file.ends_with("/colors.json") || file.ends_with("/fonts.json")) continue;
        const std::string place = file.substr(build.source.size() + 1);
        Any tree;
        try {
            tree = engine::parseJson(engine::CommentedJson(engine::files::read(file).value_or("")).plain);
        } catch (const engine::DataError& error) {
            build.report.error(place, error.what());
            continue;
        }
        for (const Any& entry : tree.isList() ? tree.list() : Any::List{tree}) {
            std::vector<Job> described;
            std::vector<std::string> inputs = painters;
            inputs.push_back(file);
            if (entry.has("island")) {
                described = describeIsland(entry, studio, build, place);
                for (const char* table : {"Round", "Boosts"})
                    inputs.push_back(concat(build.source, "/tables/", table, ".jsonl"));
            } else {
                described.push_back(describe(entry, studio, build.report, place));
            }
            std::ranges::move(studio.takeFiles(), std::back_inserter(inputs));
            for (Job& job : described) {
                if (!paths.insert(engine::lower(job.path)).second)
                    build.report.error(place, job.path + " is made twice");
                if (!build.isUpToDate(inputs, job.outputs())) jobs.push_back(std::move(job));
            }
        }
    }
    if (build.report.errors() > before || jobs.empty()) return;

    build.report.note(concat("painting ", jobs.size(), " pictures and atlases"));
    std::vector<Picture*> pictures;
    for (Job& job : jobs)
        for (Picture& picture : job.all()) pictures.push_back(&picture);
    paint(pictures, build.report);
    if (build.report.errors() == before) spread(jobs.size(), [&](size_t n) { jobs[n].write(build); });
}

}
