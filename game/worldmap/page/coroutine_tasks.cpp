#include "game/worldmap/page/coroutine_tasks.h"

namespace zr {

void CoroutineTasks::AddTask(const std::string& name, Stage stage) {
    if (_tasks.contains(name)) throw std::invalid_argument("there is a stage \"" + name + "\" already");
    _tasks.set(name, std::move(stage));
}

void CoroutineTasks::Execute(engine::Component& host) { host.startRoutine(run()); }

engine::Routine CoroutineTasks::run() {
    for (const std::string& name : _tasks.keys()) {
        co_await _tasks.get(name)();
        StageCallback(name);
    }
}

}
