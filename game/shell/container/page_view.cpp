/*
 * Turns a scroll view into pages that snap into place, with a row of dots to show and choose the
 * page. A drag moves the content through the base class; its end picks a page by distance or by a
 * quick flick. GotoPage sets the target, and onLateFrame glides there and reports the arrival.
 * View and indicator point at each other: the view builds and updates the dots, and a tapped dot
 * calls back into the view.
 */
#include "game/shell/container/page_view.h"

#include "engine/ui/graphic.h"
#include "engine/ui/input.h"
#include "game/foundation/input/event_trigger_listener.h"
#include "game/foundation/input/pointer_listener.h"

namespace zr {

// Dots

void PageIndicator::Build(int count) {
    // Init may call this every frame, so a finished row returns at once.
    if (int(children.size()) == count || !isInit || !defaultState || !selectedState) return;
    const engine::Vec2 size = defaultState->size() * (dotScale() / defaultState->pixelsPerUnit);
    for (int i = 0; i < count; ++i) {
        if (i == int(children.size())) children.emplace_back();
        if (!children[size_t(i)]) {
            const auto dot = engine::create("PageItem", object());
            children[size_t(i)] = dot->add<engine::Image>();
            if (interactive) bindDot(dot);
        }
        children[size_t(i)]->setSprite(i == m_prevPage ? selectedState : defaultState);
        if (material) children[size_t(i)]->setMaterial(material);
        engine::UiRect& frame = children[size_t(i)]->object()->makeRect();
        frame.setSize(size);
        // Centres the row on its parent: three dots 20 wide with a gap of 10 sit at -30, 0 and 30,
        // four at -45, -15, 15 and 45.
        frame.setAnchoredPosition({(size.x + gap()) * (float(i) - float(count - 1) / 2), 0});
    }
}

void PageIndicator::bindDot(const ObjectRef& dot) {
    TAMSOR::MODULE::EventTriggerListener::Get(dot)->OnClick.add(
        [this](const ObjectRef& tapped, engine::PointerEvent&) { OnPageItemClick(tapped); });
}

void PageIndicator::OnPageItemClick(const ObjectRef& tapped) {
    // The sibling index serves as page number, so the dots must be the indicator's first children,
    // in page order. Taps with several fingers down are ignored.
    if (iPage && engine::input().touches().size() <= 1) iPage->ShowPage(tapped->siblingIndex());
}
void PageIndicator::ShowPage(int pageIndex) {
    // A negative index is not caught here; GotoPage checks the range before it calls.
    if (pageIndex == m_prevPage || pageIndex >= int(children.size())) return;
    children[size_t(m_prevPage)]->setSprite(defaultState);
    children[size_t(pageIndex)]->setSprite(selectedState);
    m_prevPage = pageIndex;
}

// Pages

namespace {
// Calls set up in the authored data go first, then the handlers added in code.
void raise(const engine::Handlers<>& event, const std::vector<AuthoredCall>& calls) {
    for (const AuthoredCall& call : calls)
        if (call.target) call.target->send(call.message);
    event();
}
}

void PageView::fields(engine::Fields& f) {
    ScrollView::fields(f);
    f("pageIndicator", pageIndicator)("pageDamp", pageDamp)("dragEnableOutSide", dragEnableOutSide);
    f("autoInit", autoInit)("onScrollOver", scrollOverCalls_)("onPageChange", pageChangeCalls_);
}

void PageView::onFocus(bool gained) {
    if (gained) return;
    m_isIn = false;
    // The release may not arrive once focus is lost, so the drag ends with its last known event.
    if (m_dragEventData) endDrag(*m_dragEventData);
}
void PageView::onDestroy() {
    // Another view may have taken over the indicator; its link must stay.
    if (pageIndicator && pageIndicator->iPage == this) pageIndicator->iPage = nullptr;
}

void PageView::Init() {
    if (!content || content->childCount() == 0) return;
    const engine::Vec2 pivot = horizontal ? engine::Vec2(0, 0.5f) : engine::Vec2(0.5f, 1);
    if (content->makeRect().pivot() != pivot) content->rect()->setPivot(pivot);
    if (!pageIndicator) return;
    pageIndicator->iPage = this;
    // totalPage() is used as the last index, not the count, hence one dot more.
    pageIndicator->Build(totalPage() + 1);
}

void PageView::GotoPage(int pageIndex, bool anim) {
    // Comes before the checks: even a refused call ends a running drag.
    m_drag = false;
    if (pageIndex == m_currentPage || pageIndex < 0 || pageIndex > totalPage()) return;
    m_currentPage = pageIndex;
    // The content moves against the page: one that lies at x 1600 needs the content at -1600.
    m_end = content->child(pageIndex)->makeRect().anchoredPosition() * -1;
    _enableUpdate = anim;
    raise(onPageChange, pageChangeCalls_);
    if (pageIndicator) pageIndicator->ShowPage(m_currentPage);
    // A jump without animation leaves _enableUpdate off, so onScrollOver isn't raised for it.
    if (!anim) content->rect()->setAnchoredPosition(m_end);
}
void PageView::NextPage() {
    if (HasNextPage()) GotoPage(m_currentPage + 1, true);
}
void PageView::PrevPage() {
    if (HasPrevPage()) GotoPage(m_currentPage - 1, true);
}

bool PageView::takesDrags() const {
    const auto graphic = get<engine::Graphic>();
    return content && graphic && graphic->raycast;
}

void PageView::beginDrag(const engine::PointerEvent& event) {
    if (!takesDrags() || engine::input().touches().size() > 1) return;
    // _enableUpdate matters after the release: it lets the content glide back when no page is
    // turned.
    m_drag = _enableUpdate = m_isIn = true;
    m_dragEventData = event;
    m_contentPos = content->rect()->anchoredPosition();
    m_dragTime = engine::clock().realSeconds;
    ScrollView::beginDrag(event);
}

void PageView::drag(const engine::PointerEvent& event) {
    // Once the finger has left the view, m_isIn stays false for the rest of this drag, even if it
    // returns.
    m_isIn = m_isIn && event.hit && event.hit->isInside(*object());
    if (engine::input().touches().size() > 1 || !(dragEnableOutSide || m_isIn)) return;
    m_dragEventData = event;
    if (takesDrags()) ScrollView::drag(event);
}

void PageView::endDrag(const engine::PointerEvent& event) {
    // Losing focus can end the drag before the real release does; the exchange lets only the first
    // one count.
    if (!std::exchange(m_drag, false)) return;
    ScrollView::endDrag(event);
    const auto along = [this](engine::Vec2 way) { return horizontal ? way.x : -way.y; };  // above 0: to the page before
    const float finger = along(event.position - event.pressPosition);
    float way = along(content->rect()->anchoredPosition() - m_contentPos), least = along(window().size());
    // The size comes out negative for vertical views, hence abs. In a window 1000 wide, content
    // moved by -520 turns to the next page, while -480 glides back.
    least = std::abs(least) / 2;
    // A flick goes by the finger, not the content: -60 pixels within 0.2 seconds is enough for the
    // next page.
    if (engine::clock().realSeconds - m_dragTime < 0.2 && std::abs(finger) > 50) {
        way = finger;
        least = 0.5f;
    }
    if (way > least)
        PrevPage();
    else if (way < -least)
        NextPage();
}

void PageView::onLateFrame() {
    if (autoInit) Init();
    if (m_drag) return ScrollView::onLateFrame();
    if (!_enableUpdate || !content) return;
    const engine::Vec2 at = content->rect()->anchoredPosition(), left = m_end - at;
    if (std::abs(horizontal ? left.x : left.y) < 1) {
        content->rect()->setAnchoredPosition(m_end);
        // Switched off before the event, so that a handler may start a new glide.
        _enableUpdate = false;
        raise(onScrollOver, scrollOverCalls_);
    } else {
        // Covers a share of the rest each frame: with 0.2, a distance of 100 shrinks to 80, then
        // 64. A pageDamp of 0 would never arrive.
        content->rect()->setAnchoredPosition(at + left * std::clamp(pageDamp, 0.f, 1.f));
    }
}

}

// Does the base's binding with the EventTriggerListener found from this namespace, where the base
// names the one in TAMSOR::MODULE.
void zr::toolkit::PageIndicator::bindDot(const ObjectRef& dot) {
    EventTriggerListener::Get(dot)->OnClick.add(
        [this](const ObjectRef& tapped, engine::PointerEvent&) { OnPageItemClick(tapped); });
}
