#pragma once
#include <deque>

#include "backstage/stage.h"
#include "engine/core/math.h"
#include "engine/core/ref.h"

namespace engine {
class Image;
class Object;
class Text;
}

namespace backstage {

/// Shows adverts and questions as cards above the game, one after the other. It reads fingers itself: the game may have
/// switched its own pointer events off while it waits.
class CardStage : public Stage {
public:
    /// `translate` gets each line of a card in English.
    explicit CardStage(std::function<std::string(const std::string&)> translate = {})
        : translate_(std::move(translate)) {}

    void showAdvert(const Advert& advert, std::function<void(bool)> closed) override;
    void ask(const Question& question, std::function<void(bool)> answered) override;
    void showBanner(const std::string& text) override;
    void step(double realSeconds) override;

private:
    struct Card {
        Question content;
        double length = 0, skippableAfter = 0;  // an advert's countdown
        std::function<void(bool)> answer;
    };
    void open(const Card& card);
    void showCountdown(const Card& card);
    void close(bool yes);
    bool isTapped(const engine::Ref<engine::Object>& button) const;
    engine::Ref<engine::Object> canvas(const char* name) const;
    std::string translated(const std::string& text) const;

    std::function<std::string(const std::string&)> translate_;
    std::deque<Card> cards_;
    double shownFor_ = 0;
    engine::Ref<engine::Object> canvas_, yes_, no_, banner_;
    engine::Ref<engine::Text> countdown_;
    engine::Ref<engine::Image> progress_;
};

}
