#pragma once
#include "game/prelude.h"

namespace zr {

/// A still picture above everything, until the game has something to show. One at a time; it outlives scene loads.
class StaticSplash : public engine::Component {
public:
    /// `splashPath` is a packaged folder with the pictures "Default-Landscape.png" and "Default-Portrait.png".
    static void Show(const std::string& splashPath);
    static void Hide();  ///< fades out

private:
    void build(const std::string& splashPath);
    void fadeOut();
    static inline engine::Static<Ref<StaticSplash>> shown;
};

}
