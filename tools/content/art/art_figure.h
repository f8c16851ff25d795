#pragma once
#include <string>
#include <vector>

#include "tools/content/art/art_studio.h"

namespace content {

/// A jointed figure cut out of one drawing. Its source names bones by their places in the drawing, the groups that
/// hang on them, the looks (other colours, other groups) and the animations; content/art/README.md shows one.
class Figure {
public:
    Figure(const engine::Any& source, std::string place, Studio& studio, Report& report);
    const std::string& path() const { return path_; }  ///< resource path without ending
    std::vector<Picture>& pictures() { return pictures_; }

    void share();            ///< cuts the painted pictures out and drops those that look alike
    std::string skeleton();  ///< the text of the `*.skel` file

private:
    struct Use {
        std::string look, part, bone;
        size_t picture;
    };
    engine::Vec2 boneAt(const std::string& name) const;  ///< in the drawing

    engine::Any source_;
    std::string path_, place_;
    Report& report_;
    std::vector<Picture> pictures_;
    std::vector<Use> uses_;
};

}
