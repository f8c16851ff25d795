#include "backstage/stage.h"

namespace backstage {

void ScriptedStage::showAdvert(const Advert&, std::function<void(bool)> closed) {
    if (holdsAdverts)
        closeAdvert = std::move(closed);
    else
        answers_.push_back({delay, [closed = std::move(closed), watched = watches] { closed(watched); }});
}
void ScriptedStage::ask(const Question& question, std::function<void(bool)> answered) {
    asked.push_back(question);
    answers_.push_back({delay, [answered = std::move(answered), yes = saysYes] {
                            if (answered) answered(yes);
                        }});
}

void ScriptedStage::step(double realSeconds) {
    std::vector<Answer> due;
    std::erase_if(answers_, [&](Answer& answer) {
        answer.left -= realSeconds;
        if (answer.left > 0) return false;
        due.push_back(std::move(answer));
        return true;
    });
    for (const Answer& answer : due) answer.give();
}

}
