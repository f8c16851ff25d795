#include "backstage/card_stage.h"

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/input.h"

namespace backstage {

using namespace engine;

namespace {

constexpr Color kInk = Color::bytes(107, 63, 36), kWhite;

Ref<Object> box(const char* name, const Ref<Object>& parent, Vec2 at, Vec2 size) {
    const Ref<Object> object = create(name, parent);
    object->makeRect().setSizeDelta(size);
    object->rect()->setAnchoredPosition(at);
    return object;
}

/// A picture of the game's kit; a plain colour in a game without it.
Ref<Object> picture(const char* sprite, Color plain, const Ref<Object>& parent, Vec2 at, Vec2 size) {
    const Ref<Object> object = box(sprite, parent, at, size);
    const auto image = object->add<Image>();
    image->setSprite(load<Sprite>(concat("UI/Kit#", sprite)));
    image->type = Image::Type::Sliced;
    if (!image->sprite()) image->setColor(plain);
    return object;
}

Ref<Text> label(const std::string& text, float size, Color color, const Ref<Object>& parent, Vec2 at, Vec2 room) {
    const auto label = box("text", parent, at, room)->add<Text>();
    label->setFont(load<Font>("Fonts/POETSENONE-REGULAR SDF"));
    label->setSize(size);
    label->setColor(color);
    label->setText(text);
    return label;
}

Ref<Object> button(const char* sprite, Color plain, const std::string& text, const Ref<Object>& parent, Vec2 at) {
    const Ref<Object> object = picture(sprite, plain, parent, at, {340, 120});
    label(text, 44, kWhite, object, {0, 6}, {300, 90});
    return object;
}

}

std::string CardStage::translated(const std::string& text) const {
    if (!translate_) return text;
    std::vector<std::string> lines = split(text, "\n");
    for (std::string& line : lines) line = translate_(line);
    return joinTexts(lines, "\n");
}

void CardStage::showAdvert(const Advert& advert, std::function<void(bool)> closed) {
    cards_.push_back({{"Advert", advert.text, "", "Skip"}, advert.length, advert.skippableAfter, std::move(closed)});
}
void CardStage::ask(const Question& question, std::function<void(bool)> answered) {
    cards_.push_back({question, 0, 0, std::move(answered)});
}

Ref<Object> CardStage::canvas(const char* name) const {
    const Ref<Object> object = create(name);
    const auto canvas = object->add<Canvas>();
    canvas->mode = Canvas::Mode::Overlay;
    canvas->setSortingLayer("Watermark");
    object->add<CanvasScaler>();
    object->add<Raycaster>();
    canvas->fit();
    keep(object);
    return object;
}

void CardStage::open(const Card& card) {
    shownFor_ = 0;
    canvas_ = canvas("LocalHostCard");
    const Ref<Object> shade = box("shade", canvas_, {}, {});
    shade->rect()->setAnchors({0, 0}, {1, 1});
    shade->rect()->setOffsets({}, {});
    shade->add<Image>()->setColor(Color(0.1f, 0.05f, 0.02f, 0.75f));  // and no finger reaches the game

    const Ref<Object> panel = picture("panel", Color::bytes(253, 235, 202), canvas_, {}, {1100, 640});
    label(translated(card.content.title), 64, kInk, panel, {0, 210}, {900, 90});
    label(translated(card.content.text), 44, kInk, panel, {0, card.length > 0 ? 70.f : 40.f}, {900, 240});
    const bool asks = !card.content.no.empty() && !card.content.yes.empty();
    if (!card.content.yes.empty())
        yes_ = button("button_green", Color::bytes(79, 176, 50), translated(card.content.yes), panel,
                      {asks ? 200.f : 0.f, -200});
    if (!card.content.no.empty())
        no_ = button("button_blue", Color::bytes(47, 155, 220), translated(card.content.no), panel,
                     {asks ? -200.f : 0.f, -200});
    if (card.length == 0) return;
    const Ref<Object> bar = picture("bar", kInk, panel, {0, -85}, {640, 52});
    progress_ = picture("fill_green", Color::bytes(79, 176, 50), bar, {}, {626, 38})->get<Image>();
    progress_->type = Image::Type::Filled;
    countdown_ = label("", 44, kInk, bar, {370, 0}, {80, 70});
    showCountdown(card);
}

void CardStage::showCountdown(const Card& card) {
    progress_->setFillAmount(float(shownFor_ / card.length));
    countdown_->setText(concat(int(std::ceil(card.length - shownFor_))));
    no_->setActive(shownFor_ >= card.skippableAfter);
}

void CardStage::close(bool yes) {
    const Card card = std::move(cards_.front());
    cards_.pop_front();
    destroy(canvas_);
    canvas_ = yes_ = no_ = nullptr;
    if (card.answer) card.answer(yes);
}

bool CardStage::isTapped(const Ref<Object>& button) const {
    return button && button->isActive() && input().pressed() && isScreenPointInside(*button, input().position());
}

void CardStage::step(double realSeconds) {
    if (cards_.empty()) return;
    const bool goesBack = input().backKey();
    input().discardKeys();  // the back key would close the popup that waits for this card
    const Card& card = cards_.front();
    if (!canvas_) return open(card);  // also after something took the objects away
    shownFor_ += realSeconds;
    if (card.length > 0) {
        if (shownFor_ >= card.length) return close(true);
        showCountdown(card);
    }
    if (isTapped(yes_)) return close(true);
    if (isTapped(no_)) return close(false);
    if (goesBack && card.length == 0) close(/*yes=*/!no_);  // a note has only one button
}

void CardStage::showBanner(const std::string& text) {
    destroy(banner_);
    banner_ = nullptr;
    if (text.empty()) return;
    banner_ = canvas("LocalHostBanner");
    const Ref<Object> strip = picture("inset", Color::bytes(236, 203, 151), banner_, {0, 45}, {728, 90});
    strip->rect()->setAnchors({0.5f, 0}, {0.5f, 0});
    label(translated(text), 32, kInk, strip, {}, {700, 80});
}

}
