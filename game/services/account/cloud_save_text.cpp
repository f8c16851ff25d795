#include "game/services/account/cloud_save_text.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/data/digest.h"
#include "engine/data/json.h"

namespace zr {

namespace {

constexpr size_t kLengthBytes = 4;
constexpr std::string_view kTypeNames[] = {"String", "Int", "Float"};

std::string_view typeName(EPrefTypes type) { return kTypeNames[size_t(type)]; }

std::optional<engine::Preferences::Value> readValue(const std::string& type, const std::string& text) {
    if (type == typeName(EPrefTypes::String)) return text;
    if (type == typeName(EPrefTypes::Int)) return engine::tryParseInt(text);
    if (type == typeName(EPrefTypes::Float)) return engine::tryParseFloat(text);
    return std::nullopt;
}

/// Where the next entry starts. Of a longer row of bars the first ones end the value before it.
size_t findEntry(std::string_view save, size_t from) {
    const size_t bars = save.find(CloudSaveEntry::keyDataSplit, from);
    if (bars == std::string_view::npos) return save.size();
    return std::min(save.find_first_not_of('|', bars), save.size()) - CloudSaveEntry::keyDataSplit.size();
}

}

std::string textOf(const engine::Any& value) {
    return value.isText() ? value.get<std::string>() : value.isInteger() ? engine::toText(value.get<int64_t>()) : "";
}

std::string StringCompressor::CompressString(std::string_view text) {
    if (text.empty()) return "";
    std::string bytes;
    for (size_t i = 0; i < kLengthBytes; ++i) bytes += char(text.size() >> (8 * i));
    return engine::base64(bytes + engine::gzip(text));
}

std::string StringCompressor::DecompressString(std::string_view compressed) {
    const std::string bytes = engine::fromBase64(compressed).value_or("");
    if (bytes.size() < kLengthBytes) return "";
    size_t length = 0;  // a negative one reads as too long
    for (size_t i = 0; i < kLengthBytes; ++i) length |= size_t(uint8_t(bytes[i])) << (8 * i);
    if (length > kLongestText) return "";
    std::string text = engine::gunzip(std::string_view(bytes).substr(kLengthBytes), length).value_or("");
    if (text.size() != length) return "";
    return text;
}

EPrefTypes CloudSaveEntry::type() const {
    if (std::holds_alternative<int>(value)) return EPrefTypes::Int;
    return std::holds_alternative<float>(value) ? EPrefTypes::Float : EPrefTypes::String;
}

std::string CloudSaveEntry::text() const {
    const std::string written = std::visit([](const auto& held) -> std::string { return engine::toText(held); }, value);
    return engine::concat(keyDataSplit, key, dataSplit, typeName(type()), dataSplit, written);
}

std::vector<CloudSaveEntry> CloudSaveEntry::readAll(std::string_view save) {
    std::vector<CloudSaveEntry> entries;
    for (size_t from = 0, end = 0; from < save.size(); from = end + keyDataSplit.size()) {
        end = findEntry(save, from);
        const std::vector<std::string> fields = engine::split(save.substr(from, end - from), dataSplit);
        if (fields.size() != 3) continue;
        if (auto value = readValue(fields[1], fields[2])) entries.push_back({fields[0], *std::move(value)});
    }
    return entries;
}

std::optional<CloudReply> CloudReply::read(std::string_view json) {
    engine::Any tree;
    try {
        tree = engine::parseJson(json);
    } catch (const engine::DataError&) { return std::nullopt; }
    CloudReply reply{.code = textOf(tree["code"]), .msg = textOf(tree["msg"])};
    if (reply.code.empty()) return std::nullopt;
    const engine::Any& data = tree["data"];
    const bool isEmpty = data.isNone() || data == engine::Any("") || (data.isMap() && data.map().empty());
    if (isEmpty || !reply.isAccepted()) return reply;
    if (!data["progress"].isText()) return std::nullopt;  // taken for "no save", it would be overwritten
    reply.hasSave = true;
    reply.update_time = textOf(data["update_time"]);
    reply.progress = textOf(data["progress"]);
    return reply;
}

}
