#include "engine/data/property_list.h"

#include "engine/data/json.h"
#include "tests/support/test_engine.h"

using namespace engine;

TEST(PropertyList, ReadsWhatOthersWriteAndRefusesTheRest) {
    const char* text = R"(<?xml version="1.0"?><!DOCTYPE plist PUBLIC "-//X//DTD" "http://x/y.dtd">
        <plist version="1.0"><array><!-- <a> --><dict><key>a &amp; b</key><string>&lt;5 &#8364;</string>
        <key>n</key><real>4.99</real><key>yes</key><true/><key>none</key><string/></dict></array></plist>)";
    const Any tree = parsePropertyList(text);
    const Any expected = Any::List{Any::Map{{"a & b", "<5 €"}, {"n", 4.99}, {"yes", true}, {"none", ""}}};
    EXPECT_EQ(tree, expected);
    EXPECT_EQ(parsePropertyList(writePropertyList(expected)), expected);
    std::string deep;
    for (int i = 0; i < 100'000; ++i) deep += "<array>";
    for (const std::string& bad :
         {std::string(), std::string("<array>"), std::string("<array><dict><string>x</string></dict></array>"),
          std::string("<array><string>&what;</string></array>"), deep})
        EXPECT_THROW(parsePropertyList(bad), DataError) << bad.substr(0, 50);
}
