#pragma once
#include "engine/ui/canvas.h"
#include "game/foundation/singletons.h"

/// Keeps things in their places on tall phones, tablets and everything between.
namespace zr {

enum class GameViewAnchorPos { Top_Left, Top_Right, Top, Left, Right, Bottom, Bottom_Left, Bottom_Right, Center };
ENGINE_ENUM(GameViewAnchorPos, Top_Left, Top_Right, Top, Left, Right, Bottom, Bottom_Left, Bottom_Right, Center)

/// Pins an object of the world to a point of the screen's safe area.
class GameViewAnchor : public engine::Component {
public:
    bool ConformX = true, ConformY = true;  ///< false: the whole screen counts in this direction
    Ref<engine::Camera> followCamera;
    GameViewAnchorPos anchorPostion = GameViewAnchorPos::Top_Left;
    static bool IsIphoneXSeries();
    FIELDS_OF(engine::Component, ConformX, ConformY, followCamera, anchorPostion)

protected:
    void onFrame() override;

private:
    static engine::Rect GetSafeArea();
    void ApplySafeArea(engine::Rect area);
    struct Seen {
        engine::Rect area;
        int anchor = -1, width = 0, height = 0;
        engine::Vec3 scale;
        bool operator==(const Seen&) const = default;
    } seen_;
};

/// Gives a layer of the world the scale of a canvas.
class GameViewLayerScalar : public engine::Component {
public:
    Ref<engine::CanvasScaler> referenceCanvas;
    FIELDS_OF(engine::Component, referenceCanvas)

protected:
    void onAwake() override { follow(); }
    void onFirstFrame() override { follow(); }

private:
    void follow();
};

/// Pins a rectangle to a side or corner of its parent.
class UGUIAnchor : public engine::Component {
public:
    enum class Side { BottomLeft, Left, TopLeft, Top, TopRight, Right, BottomRight, Bottom, Center };
    Side side = Side::Center;
    void SetSide(Side side);
    FIELDS_OF(engine::Component, side)

protected:
    void onAwake() override { SetSide(side); }
};
ENGINE_ENUM(UGUIAnchor::Side, BottomLeft, Left, TopLeft, Top, TopRight, Right, BottomRight, Bottom, Center)

/// Moves what is anchored beside a notch away from it, once.
class UGUIAnchorFitNotchScreen : public engine::Component {
public:
    Ref<UGUIAnchor> m_Anchor;  ///< beside it
    engine::Vec2 mOffset;      ///< the shift that was made
    float adjustOffset = 0;    ///< the shift on screens without a notch
    void Fit();
    FIELDS_OF(engine::Component, adjustOffset)

protected:
    void onAwake() override { Fit(); }
};

/// Lets a canvas of a tablet fit its width as much as its height.
class IpadScreen : public engine::Component {
public:
    float matchWidthOrHeight = 0.5f;
    FIELDS_OF(engine::Component, matchWidthOrHeight)

protected:
    void onAwake() override;
};

/// Large tablets would draw fewer pixels; this drawing has no such setting, so the figure is only told.
class Tamsor2DURP : public ZRMonoSingleton<Tamsor2DURP, kOutlivesSave> {
public:
    float ModifyURPRenderScale();

protected:
    void Initialize() override {}
};

/// Fits a panel into the safe area.
class SafeArea : public engine::Component {
public:
    bool ConformX = true, ConformY = true;
    static bool IsNotchScreen();  ///< stricter than `GameViewAnchor::IsIphoneXSeries`
    FIELDS_OF(engine::Component, ConformX, ConformY)

protected:
    void onAwake() override;
    void onFrame() override { Refresh(); }

private:
    void Refresh();
    engine::Rect last_;
};

}
