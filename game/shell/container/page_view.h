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

private:
    std::vector<Ref<engine::Image>> children;
    int m_prevPage = 0;
};

/// Pages side by side: a drag moves them, then the view settles on one.
class PageView : public engine::ScrollView, public IPage {
public:
    Ref<PageIndicator> pageIndicator;
    float pageDamp = 0.2f;          ///< share of the way that is left which a frame covers
    bool dragEnableOutSide = true;  ///< the finger may leave the view
    bool autoInit = true;
    engine::Handlers<> onScrollOver, onPageChange;
    FIELDS_OF(engine::ScrollView, pageIndicator, pageDamp, dragEnableOutSide, autoInit)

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
    void onFirstFrame() override;
    void onLateFrame() override;
    void onDestroy() override;

private:
    int m_currentPage = 0;
    double m_dragTime = 0;
    bool m_drag = false, _enableUpdate = false;
    bool m_isIn = false;  // the finger has not left the view in this drag
    engine::Vec2 m_end, m_contentPos;
};

}
