#pragma once
#include "game/monetisation/billing/store_manager.h"

namespace engine {
class ScrollView;
}

namespace zr {

/// A column of a store page that grows into sight.
class IScaleShow {
public:
    virtual float ScaleShow() = 0;  ///< returns the seconds it takes
    virtual void Reset() = 0;       ///< invisible until then

protected:
    ~IScaleShow() = default;
};

/// A column of two small cards.
class BigItemTwoSub : public engine::Component, public IScaleShow {
public:
    float ScaleShow() override;
    void Reset() override { item1->alpha = item2->alpha = 0; }

    Ref<engine::CanvasGroup> item1, item2;
    Ref<engine::Curve> curve;
    FIELDS_OF(engine::Component, item1, item2, curve)
};

/// One page of the store: its cards, side by side.
class StorePanelView : public engine::Component {
public:
    void Init(const std::vector<PackageProduct>& configs, const Ref<StoreMainPopupView>& view);  ///< replaces all cards
    void Show();
    void Hide();

    Ref<engine::CanvasGroup> _canvasGroup;
    ObjectRef _content;
    Ref<engine::ScrollView> _scrollRect;  ///< may be absent
    StorePageType curType = StorePageType::none;
    FIELDS_OF(engine::Component, _canvasGroup, _content, _scrollRect, curType)

protected:
    void onAwake() override;

private:
    void addPackage(const PackageProduct& entry, int index);
    template <class Card>
    void addPair(const PackageProduct& entry, const char* cardTemplate);
    void scrollToStart();

    bool isInit_ = false;
    Ref<StoreMainPopupView> store_;
};

}
