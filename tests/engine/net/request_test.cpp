/*
 * Checks how web requests end, with answers from a local scripted server, from served files, or
 * from a script that replaces the network. Requests are sent first and finish when the engine
 * steps, never inside the call that sends them. Two tests set isSteady and then read the answers
 * after a single step, while the scripted one moves time on in seconds to set delays against
 * timeouts. Results are read from the request itself or collected by a callback.
 */
#include "engine/net/request.h"

#include "backstage/services.h"
#include "engine/data/files.h"
#include "tests/support/test_engine.h"

using namespace engine;
using backstage::Services;

namespace {

struct WebRequestTest : testing::Test {
    TestEngine engine;
};

TEST_F(WebRequestTest, EveryWayARequestCanEnd) {
    Services services({});
    // The path chooses the way to fail. Any other path gets back the method, the "sign" header,
    // the body and the decoded q in one string, so one comparison shows that all four arrived.
    services.script([](const Services::Call& call) -> std::optional<Services::Scripted> {
        if (call.path == "/missing") return Services::Scripted{.status = 404, .body = "nothing here"};
        if (call.path == "/busy") return Services::Scripted{.status = 503};
        // 0.1 second longer than the timeout of 1 that its case sets, so the request gives up
        // before the answer comes.
        if (call.path == "/slow") return Services::Scripted{.delay = 1.1};
        if (call.path == "/cut") return Services::Scripted{.body = "half of", .cut = true};
        if (call.path == "/long") return Services::Scripted{.body = std::string(3000, 'x')};
        return Services::Scripted{.body = call.method + call.header("sign") + call.body + call.parameter("q")};
    });
    const std::string base = concat("http://127.0.0.1:", services.port());
    // An answer with an error status is an httpError and keeps its body. A failure on the way is a
    // networkError, and its status is 0 unless the answer had already begun, as with "/cut", which
    // keeps 200 and the half it received.
    struct {
        WebQuery query;
        int status;
        bool networkError, httpError;
        std::string body, error;
    } cases[] = {
        {{.url = base + "/echo?q=" + percentEncode("a&b #ü"),
          .method = "POST",
          .headers = {{"sign", "S"}},
          .body = "body"},
         200,
         false,
         false,
         "POSTSbodya&b #ü",
         ""},
        {{.url = base + "/missing"}, 404, false, true, "nothing here", "HTTP/1.1 404 Not Found"},
        {{.url = base + "/busy"}, 503, false, true, "", "HTTP/1.1 503 Service Unavailable"},
        {{.url = base + "/slow", .timeout = 1}, 0, true, false, "", "Request timeout"},
        {{.url = base + "/cut"}, 200, true, false, "half of", ""},
        {{.url = base + "/long", .limit = 1000}, 200, true, false, "", "the answer is too long"},
        {{.url = "http://127.0.0.1:1/"}, 0, true, false, "", ""},
        {{.url = "file:///etc/hostname"}, 0, true, false, "", ""},
    };
    // Everything is sent before the first step, so the requests are under way together. Their
    // order matches the cases, and the loop below pairs them by index.
    std::vector<WebRequest> requests;
    for (const auto& c : cases) requests.push_back(send(c.query));
    for (const WebRequest& request : requests) EXPECT_FALSE(request.done()) << "never within the frame that sent it";
    // With this set, the one step below is enough for every request to finish, even the one that
    // waits a whole second for its timeout.
    web().isSteady = true;
    engine.step();
    for (size_t i = 0; i < std::size(cases); ++i) {
        const WebAnswer& answer = requests[i].answer();
        const auto& c = cases[i];
        EXPECT_EQ(answer.status, c.status) << c.query.url;
        EXPECT_EQ(answer.networkError, c.networkError) << c.query.url;
        EXPECT_EQ(answer.httpError, c.httpError) << c.query.url;
        // How much of a too long answer was kept is left open, so its body is not compared. An
        // empty error in a case likewise means that the text is not checked.
        if (c.error != "the answer is too long") EXPECT_EQ(answer.body, c.body) << c.query.url;
        if (!c.error.empty()) EXPECT_EQ(answer.error, c.error) << c.query.url;
    }
}

TEST_F(WebRequestTest, LargeFilesComeInPiecesAndCanGoOnWhereTheyStopped) {
    // The ending "end" differs from the filling, so the joined pieces match only if the last bytes
    // arrive in their place.
    const std::string folder = folders().persistent, content(100'000, 'x');
    files::write(folder + "/bundle", content + "end");
    Services services({.files = folder});
    web().isSteady = true;
    const std::string url = concat("http://127.0.0.1:", services.port(), "/web///bundle");
    std::string pieces, changed;
    const auto first = send({.url = url, .onPiece = [&](const WebAnswer& head, std::string_view piece) {
                                 changed = head.header("last-modified");
                                 pieces += piece;
                                 // Returning false stops the transfer, which then counts as a
                                 // network error. The pieces received so far stay with the caller,
                                 // and their size is where the next request goes on.
                                 return pieces.size() < 50'000;  // then it breaks off
                             }});
    engine.step();
    EXPECT_TRUE(first.answer().networkError);
    ASSERT_LT(pieces.size(), content.size());

    // Asks for everything from the first byte not yet received. Status 206 says that the answer is
    // that part and not the whole file, so it can be appended to the pieces.
    const auto rest = send({.url = url, .headers = {{"Range", concat("bytes=", pieces.size(), "-")}}});
    const auto unchanged = send({.url = url, .headers = {{"If-Modified-Since", changed}}});
    // "%2e%2e" is ".." in percent encoding. A path that leads out of the folder is answered like
    // one that does not exist.
    const auto outside = send({.url = concat("http://127.0.0.1:", services.port(), "/files/%2e%2e/secret")});
    engine.step();
    EXPECT_EQ(rest.answer().status, 206);
    EXPECT_EQ(pieces + rest.answer().body, content + "end");
    EXPECT_EQ(unchanged.answer().status, 304);
    EXPECT_EQ(outside.answer().status, 404);
}

TEST_F(WebRequestTest, AnswersGoToTheLivingAndScriptsReplaceTheNetwork) {
    web().script = [](const WebQuery& query) {
        Web::Scripted scripted{.answer = {.status = 200, .body = query.url}};
        // The delay of 3 is longer than the timeout of 2 given to the second "late" request, so
        // that one ends with an error. The first has no timeout here and depends on its owner
        // instead.
        scripted.delay = query.url == "late" ? 3 : 0;
        scripted.never = query.url == "never";
        return scripted;
    };
    std::vector<std::string> heard;
    auto hear = [&](const WebAnswer& answer) { heard.push_back(answer.ok() ? answer.body : answer.error); };
    const Ref<Object> owner = create("owner");
    send({.url = "late"}, owner, hear);
    send({.url = "late", .timeout = 2}, hear);
    send({.url = "never", .timeout = 1}, hear);
    send({.url = "now"}, hear);
    EXPECT_TRUE(heard.empty());
    // After 1.1 seconds "now" has answered and "never" has reached its timeout of 1. The other two
    // are still waiting, due at 2 and 3.
    engine.advance(1.1);
    EXPECT_EQ(heard, (std::vector<std::string>{"now", "Request timeout"}));
    destroy(owner);
    engine.advance(3);
    // The third entry is the timeout at 2 seconds. The answer due at 3 belongs to the destroyed
    // owner and is dropped, yet it no longer counts as busy.
    EXPECT_EQ(heard.size(), 3u) << "the owner's answer came after its end";
    EXPECT_FALSE(web().isBusy());
}

}
