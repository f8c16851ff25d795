// Feeds broken table streams to their reader. After a build, in the checkout:
//
//   ninja -C build fuzzers
//   mkdir /tmp/streams && cp build/content/Config/AdjustConfigTemplateByte /tmp/streams
//   build/nrbf_fuzz -max_total_time=150 -rss_limit_mb=512 -malloc_limit_mb=100 -max_len=6000 /tmp/streams
//
// What it finds becomes a row in tests/engine/data/nrbf_test.cpp.
#include "engine/data/json.h"
#include "engine/data/nrbf.h"

namespace {
struct Row {
    std::string key, name;
    int count = 0;
    float price = 0;
    bool bOnly = false;
    FIELDS(key, name, count, price, bOnly)
};
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    try {
        engine::readTable<Row>({reinterpret_cast<const char*>(data), size}, "AdjustConfigTemplateByte");
    } catch (const engine::DataError&) {}
    return 0;
}
