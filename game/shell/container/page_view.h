#pragma once
#include "engine/ui/scroll_view.h"
#include "game/prelude.h"

namespace engine {
class Image;
class Sprite;
}

namespace zr {

class IPage {
public:
    virtual ~IPage() = default;
    virtual void ShowPage(int index) = 0;
};

/// The row of dots under pages: the current one looks different, a tap goes to its page.
class PageIndicator : public engine::Component {
public:
    Ref<engine::Sprite> defaultState, selectedState;
    bool interactive = true;
    float space = 0;
    Ref<engine::Material> material;  ///< of the dots
    bool isInit = true;              ///< false: dots are never built
    FIELDS_OF(engine::Component, defaultState, selectedState, interactive, space, material, isInit)

    IPage* iPage = nullptr;  ///< whose pages these are; it takes itself out before it ends
    void Build(int count);
    void ShowPage(int pageIndex);
    void OnPageItemClick(const ObjectRef& tapped);

protected:
    virtual float dotScale() const { return 15; }  ///< pixels for each world unit of the sprite
    virtual float gap() const { return 5 * space; }
    virtual void bindDot(const ObjectRef& dot);

private:
    std::vector<Ref<engine::Image>> children;
    int m_prevPage = 0;
};

/// A call that a template sets up: the message goes to the components of the target.
struct AuthoredCall {
    ObjectRef target;
    std::string message;
    FIELDS(target, message)
};

/// Pages side by side: a drag moves them, then the view settles on one.
class PageView : public engine::ScrollView, public IPage {
public:
    Ref<PageIndicator> pageIndicator;
    float pageDamp = 0.2f;          ///< share of the way that is left which a frame covers
    bool dragEnableOutSide = true;  ///< the finger may leave the view
    bool autoInit = true;           ///< prepares itself again and again, so pages may come at any time
    engine::Handlers<> onScrollOver, onPageChange;
    void fields(engine::Fields& f) override;  ///< both events take a list of `AuthoredCall`

    int totalPage() const { return content ? content->childCount() - 1 : 0; }  ///< the last page's index
    int currentPage() const { return m_currentPage; }
    void GotoPage(int pageIndex, bool anim);
    void ShowPage(int index) override { GotoPage(index, true); }
    bool HasNextPage() const { return m_currentPage < totalPage(); }
    bool HasPrevPage() const { return m_currentPage > 0; }
    void NextPage();
    void PrevPage();
    void Init();

    void beginDrag(const engine::PointerEvent& event) override;
    void drag(const engine::PointerEvent& event) override;
    void endDrag(const engine::PointerEvent& event) override;

protected:
    void onFocus(bool gained) override;
    void onLateFrame() override;
    void onDestroy() override;

private:
    bool takesDrags() const;
    std::vector<AuthoredCall> scrollOverCalls_, pageChangeCalls_;
    std::optional<engine::PointerEvent> m_dragEventData;
    int m_currentPage = 0;
    double m_dragTime = 0;
    bool m_drag = false, _enableUpdate = false;
    bool m_isIn = false;  // the finger has not left the view in this drag
    engine::Vec2 m_end, m_contentPos;
};

}

/// The same pair in the interface toolkit: its dots have the size of their sprite.
namespace zr::toolkit {

class PageIndicator : public zr::PageIndicator {
protected:
    float dotScale() const override { return 100; }
    float gap() const override { return space; }
    void bindDot(const ObjectRef& dot) override;
};

class PageView : public zr::PageView {};

}
