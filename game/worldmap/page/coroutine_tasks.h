#pragma once
#include "game/prelude.h"

namespace zr {

/// Named stages that run one after the other.
class CoroutineTasks {
public:
    using Stage = std::function<engine::Routine()>;
    engine::Handlers<const std::string&> StageCallback;  ///< after each stage, with its name

    void AddTask(const std::string& name, Stage stage);  ///< a name that is taken throws
    void Execute(engine::Component& host);               ///< the host owns this; the first stage starts inside the call

private:
    engine::Routine run();
    engine::OrderedMap<std::string, Stage> _tasks;
};

}
