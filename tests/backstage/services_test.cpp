/*
 * Runs the local servers that the game talks to and questions them over real connections. start()
 * makes a server on the loopback address; ask() and post() send through the engine's web, step
 * once and read the answer. address() needs the port of a running server, so it is of use only
 * after start(). One test goes through LocalHost instead, which serves a made-up host name.
 */
#include "backstage/services.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "backstage/cipher.h"
#include "backstage/local_host.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/draw/texture.h"
#include "engine/net/request.h"
#include "game/foundation/util/crypt_utils.h"
#include "tests/support/test_engine.h"

using namespace engine;
using backstage::Services;

namespace {

constexpr const char* kKey = "local-request-key-24-abc";
constexpr const char* kVector = "local-vector-016";

struct LocalServices : testing::Test {
    TestEngine engine;
    std::unique_ptr<Services> services;

    // ask() steps once and then reads the answer, which relies on this.
    LocalServices() { web().isSteady = true; }
    // The new server is built before the old one goes, so both live for a moment; the port may be
    // another one afterwards.
    void start(Services::Options options = {}) { services = std::make_unique<Services>(std::move(options)); }
    std::string address(const std::string& path) const { return concat("http://127.0.0.1:", services->port(), path); }
    WebAnswer ask(WebQuery query) {
        const WebRequest request = send(std::move(query));
        engine.step();
        return request.answer();
    }
    WebAnswer post(const std::string& path, const std::string& body) {
        return ask({.url = address(path), .method = "POST", .body = body});
    }
};

TEST(Cipher, ServicesAndGameEncryptToTheSameBytes) {
    using TAMSOR::CryptUtils;
    // The ë takes two bytes in UTF-8, so both sides must encrypt bytes and not characters.
    const std::string plain = R"({"player_id":"Zoë","game_id":1})";
    const std::string secret = "vF65wBHWg0y+e42ImycULevcBnKrj1kaenMkAsOZkIYMjP5kEtjKErkpIOglrUq3";
    EXPECT_EQ(backstage::encipher(plain, kKey, kVector), secret);
    EXPECT_EQ(CryptUtils::Encrypt(plain, kKey, kVector, CryptUtils::EncryptType::T), secret);
    EXPECT_EQ(backstage::decipher(secret, kKey, kVector), plain);
    EXPECT_EQ(backstage::decipher("?", kKey, kVector), "");
}

TEST_F(LocalServices, KeepACloudSaveForEachPlayer) {
    auto save = [this](const char* path, Any::Map request) {
        request.set("platform", 1);
        request.set("game_id", 1);
        const WebAnswer answer = post(path, backstage::encipher(writeJson(request), kKey, kVector));
        return parseJson(backstage::decipher(answer.body, kKey, kVector));
    };
    const std::string folder = folders().persistent;
    const Services::Options options{.folder = folder, .saveKey = kKey, .saveVector = kVector};
    start(options);
    EXPECT_EQ(save("/getprogress", {{"player_id", "ann"}})["data"], Any(""));
    EXPECT_EQ(save("/saveprogress", {{"player_id", "ann"}, {"progress", "abc"}, {"update_time", 17}})["code"], Any(0));
    // A new server on the same folder: ann's save must come from the disk.
    start(options);
    EXPECT_EQ(save("/getprogress", {{"player_id", "ann"}})["data"],
              Any(Any::Map{{"update_time", 17}, {"progress", "abc"}}));
    EXPECT_EQ(save("/getprogress", {{"player_id", "ben"}})["data"], Any(""));
    // The complaint about an unreadable body is enciphered too; its code is 1 where success gave
    // 0.
    const WebAnswer wrong = post("/saveprogress", "not enciphered");
    EXPECT_EQ(parseJson(backstage::decipher(wrong.body, kKey, kVector))["code"], Any(1));
}

TEST_F(LocalServices, AnswerOnlyTheirGameAndWithinLimits) {
    const std::string folder = folders().persistent, game = "http://kitchen.test";
    files::write(folder + "/menu.txt", "soup of the day");
    files::write(folder + "/Keys.asset", kKey);
    backstage::LocalHost host;
    host.serve("kitchen.test", {.files = folder});
    // The same server by its port instead of the served name. Requests to the name are let in,
    // these are refused with 403.
    const std::string stranger = concat("http://127.0.0.1:", host.services()->port());
    WebQuery talkative{.url = game + "/tm"};
    // The values alone come within 1000 characters of the longest head; names, separators and the
    // request line are added to them.
    talkative.headers.assign(Services::kLongestHead / 1000, {"Gossip", std::string(1000, 'x')});
    EXPECT_FALSE(ask(talkative).ok()) << "a long head";
    // Range bytes=5- of "soup of the day" leaves "of the day", hence 206 for a part. The name with
    // %00 ends in .txt, but its decoded form holds a zero byte, at which C functions would stop
    // and open Keys.asset. The last body is one byte over the limit.
    struct {
        const char* what;
        WebQuery query;
        int status;
    } cases[] = {
        {"the game", {.url = game + "/files/menu.txt"}, 200},
        {"another program", {.url = stranger + "/files/menu.txt"}, 403},
        {"a guess", {.url = stranger + "/tm", .headers = {{Web::kSecretHeader, "1-2-3-4"}}}, 403},
        {"a web page", {.url = game + "/tm", .headers = {{"Origin", "http://elsewhere.test"}}}, 403},
        {"settings", {.url = game + "/files/Keys.asset"}, 404},
        {"settings in disguise", {.url = game + "/files/Keys.asset%00.txt"}, 404},
        {"one range", {.url = game + "/files/menu.txt", .headers = {{"Range", "bytes=5-"}}}, 206},
        {"many ranges", {.url = game + "/files/menu.txt", .headers = {{"Range", "bytes=0-,0-"}}}, 416},
        {"a long body",
         {.url = game + "/x", .method = "POST", .body = std::string(Services::kLongestBody + 1, 0)},
         413},
    };
    for (const auto& c : cases) EXPECT_EQ(ask(c.query).status, c.status) << c.what;
    // As many calls as the record holds, on top of those before, so the oldest have to make room.
    // The secret must not stay in the record.
    for (size_t i = 0; i < Services::kMostCalls; ++i) ask({.url = game + "/tm"});
    EXPECT_EQ(host.services()->calls().size(), Services::kMostCalls);
    EXPECT_EQ(host.services()->calls().back().header(Web::kSecretHeader), "");
}

/// Connections that never say a word.
class Silence {
public:
    Silence(int port, size_t count) : sockets_(count) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(uint16_t(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        for (int& socket : sockets_) {
            // Non-blocking, so connect() returns at once and a hundred callers cost no waiting.
            socket = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
            ::connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address));
        }
    }
    ~Silence() {
        for (const int socket : sockets_) ::close(socket);
    }

private:
    std::vector<int> sockets_;
};

TEST_F(LocalServices, OutliveABusyMomentAndSilentCallers) {
    using namespace std::chrono;
    // Iterating opens the folder itself, which adds one to each count and cancels out in the
    // comparison.
    const auto openFiles = [] {
        return std::distance(std::filesystem::directory_iterator("/proc/self/fd"),
                             std::filesystem::directory_iterator());
    };
    constexpr int kCallers = 100;
    start();
    std::vector<WebRequest> requests;
    // A hundred requests go out before the one step that has to bring the answers.
    for (int i = 0; i < kCallers; ++i) requests.push_back(send({.url = address("/tm")}));
    engine.step();
    EXPECT_TRUE(std::ranges::all_of(requests, [](auto& request) { return request.answer().ok(); }));

    start({.patience = 0.2});
    const auto before = openFiles();
    {
        const Silence silence(services->port(), kCallers);
        // Long enough for the server to accept callers, yet half its patience, so silent ones are
        // still connected when the true request comes.
        std::this_thread::sleep_for(100ms);
        // The server runs in this process, so both ends of a connection count: the callers'
        // hundred and at most kMostConnections of the server.
        EXPECT_LE(openFiles(), before + kCallers + Services::kMostConnections);
        EXPECT_TRUE(ask({.url = address("/tm")}).ok());
    }
    start();
    const Silence silence(services->port(), kCallers);
    std::this_thread::sleep_for(100ms);
    const auto end = steady_clock::now();
    // The silent callers are still connected here, and the end must not wait for them.
    services.reset();
    EXPECT_LT(steady_clock::now() - end, 2s) << "nobody keeps the game from ending";
}

TEST_F(LocalServices, AdvertiseGamesWhosePicturesCanBeSeen) {
    start();
    const Any games = parseJson(post("/promote_app/more/icon_info/v1", "{}").body);
    EXPECT_EQ(games["act"], Any(1));
    ASSERT_GE(games["data"]["appInfo"].list().size(), 2u);
    for (const Any& game : games["data"]["appInfo"].list()) {
        const auto picture = decodePicture(ask({.url = game["lowIconUrl"].get<std::string>()}).body);
        ASSERT_TRUE(picture);
        EXPECT_GT(picture->width, 64);
    }
    std::vector<std::string> kinds;
    // Two requests in a row, since pictures and films take turns. materialType is also the key of
    // the address in materials.
    for (int i = 0; i < 2; ++i) {
        const Any advert = parseJson(post("/promote_app/cross/ad_info/v1", "{}").body)["data"];
        kinds.push_back(advert["materialType"].get<std::string>());
        const Any& address = advert["materials"][kinds.back()];
        EXPECT_GT(ask({.url = address.get<std::string>()}).body.size(), 10u) << kinds.back();
    }
    EXPECT_EQ(kinds, (std::vector<std::string>{"pic", "vid"}));
}

TEST_F(LocalServices, CanBeToldWhatToAnswer) {
    start({.analyticsKey = "secret"});
    services->ban("bad");
    services->setTime(1'800'000'000);
    EXPECT_EQ(parseJson(ask({.url = address("/manager517/config/ban?accountUid=bad")}).body)["data"], Any("1"));
    EXPECT_EQ(parseJson(ask({.url = address("/manager517/config/ban?accountUid=good")}).body)["data"], Any("0"));
    // The server's clock runs on from the set time, hence the tolerance of five.
    EXPECT_NEAR(parseDouble(ask({.url = address("/tm")}).body), 1'800'000'000, 5);
    EXPECT_EQ(parseJson(post("/v1/track/app", "{}").body)["errorCode"], Any(1)) << "not signed";
    EXPECT_EQ(ask({.url = address("/elsewhere")}).status, 404);
    EXPECT_EQ(services->calls("/manager517").size(), 2u);
    EXPECT_THROW(Services({.port = services->port()}), std::runtime_error) << "the port is taken";
}

}
