#pragma once
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

/// The content tool turns `content/` into the packaged resources. Each kind of source has one step.
namespace content {

/// All faults of a run, so that an author sees them at once, and each of them once.
class Report {
public:
    void error(std::string_view place, std::string_view text);  ///< "tables/Food.jsonl:12", "what was expected there"
    void note(std::string_view text);                           ///< what is being done
    int errors() const { return int(said_.size()); }

private:
    std::set<std::string> said_;
};

struct Build {
    std::string source;  ///< the folder content/
    std::string target;  ///< the folder of the packaged resources
    Report& report;
    std::set<std::string> made;

    /// Takes note of what a step makes, so that files which nothing makes any more can go. Answers whether all `outputs`
    /// (below the target) are newer than `inputs`: then there is nothing to do.
    bool isUpToDate(const std::vector<std::string>& inputs, const std::vector<std::string>& outputs);
    /// Puts a file in place, whole or not at all. Throws when that fails: what follows would not do better.
    void write(const std::string& path, std::string_view bytes) const;
    /// The same for a file that costs nothing to make. Without a change it keeps its date, and a running game its copy.
    void update(const std::string& path, std::string_view bytes);
    void removeStale() const;
    std::vector<std::string> sources(std::string_view folder) const;  ///< full paths of all files below it, sorted
};

/// Runs `work(0)` to `work(count - 1)` on all cores. What one of them throws is thrown here.
void spread(size_t count, const std::function<void(size_t)>& work);

void copyFiles(Build& build);    ///< templates, scenes and data assets, as they are
void buildTables(Build& build);  ///< tables/ → Config/
void buildArt(Build& build);     ///< art/ → atlases, textures, fonts
void buildSounds(Build& build);  ///< sounds/ → clips

/// Everything that no single step can see: references between files. Runs in an engine with the game's classes.
void checkTables(Report& report);
void checkTemplates(Report& report);
void checkArt(Report& report);
void checkSounds(Report& report);

}
