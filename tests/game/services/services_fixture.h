#pragma once
#include "backstage/local_host.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "engine/host/host.h"
#include "engine/net/request.h"
#include "game/game.h"
#include "game/services/analytics/brightmoor_setting_asset.h"
#include "game/services/native/ts_native.h"
#include "tests/support/test_engine.h"

/// The game's classes, the local host behind them, and a network that answers by script and writes down what it got.
struct ServicesTest : testing::Test {
    backstage::LocalHost* host = new backstage::LocalHost();
    TestEngine engine{{.classes = zr::registerGame, .host = std::unique_ptr<engine::Host>(host)}};
    std::vector<engine::WebQuery> sent;
    std::function<engine::Web::Scripted(const engine::WebQuery&)> answer = [](auto&) { return reply(""); };

    ServicesTest() {
        engine::web().script = [this](const engine::WebQuery& query) {
            sent.push_back(query);
            return answer(query);
        };
    }
    static engine::Web::Scripted reply(std::string body, int status = 200) {
        return {.answer = {.httpError = status >= 400, .status = status, .body = std::move(body)}};
    }
    static engine::Web::Scripted fail(std::string error) {
        return {.answer = {.networkError = true, .error = std::move(error)}};
    }
    static void setOnline(bool online) {
        engine::device().reachability =
            online ? engine::Reachability::ReachableViaLocalAreaNetwork : engine::Reachability::NotReachable;
    }
    /// The texts that went to the host under this action.
    std::vector<std::string> asked(int action) const {
        std::vector<std::string> texts;
        for (const auto& call : host->calls())
            if (call.action() == action) texts.push_back(call.text());
        return texts;
    }
};
