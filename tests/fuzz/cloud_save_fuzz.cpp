// Feeds broken cloud saves and replies to their readers, below the ciphers. After a build, in the checkout:
//
//   ninja -C build fuzzers
//   mkdir /tmp/saves && printf '||||||a######Int######3||||||b######Float######1.5' > /tmp/saves/save
//   printf '{"code":0,"msg":"ok","data":{"update_time":1,"progress":"x"}}' > /tmp/saves/reply
//   build/cloud_save_fuzz -max_total_time=150 -rss_limit_mb=512 -malloc_limit_mb=100 -max_len=6000 /tmp/saves
//
// What it finds becomes a row in tests/game/services/account/user_data_manager_test.cpp.
#include <cstdlib>

#include "engine/data/digest.h"
#include "game/services/account/cloud_save_text.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace zr;
    const std::string text(reinterpret_cast<const char*>(data), size);
    CloudReply::read(text);
    for (const CloudSaveEntry& entry : CloudSaveEntry::readAll(text)) entry.text();

    StringCompressor::DecompressString(text);
    StringCompressor::DecompressString(engine::base64(text));
    const std::string compressed = StringCompressor::CompressString(text);
    if (StringCompressor::DecompressString(compressed) != text) std::abort();
    if (size < 2) return 0;
    // Chance alone makes no gzip stream: spoil one byte of a good one, its stated length included.
    std::string bytes = engine::fromBase64(compressed).value_or("");
    bytes[data[0] % bytes.size()] = char(data[1]);
    const std::string read = StringCompressor::DecompressString(engine::base64(bytes));
    if (!read.empty() && read != text) std::abort();
    return 0;
}
