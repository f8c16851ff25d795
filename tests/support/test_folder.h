#pragma once
#include <string>

/// An empty folder for one test, gone afterwards. Tests of several checkouts may run side by side.
class TestFolder {
public:
    TestFolder();
    ~TestFolder();
    TestFolder(const TestFolder&) = delete;
    operator const std::string&() const { return path_; }
    std::string operator/(const std::string& name) const { return path_ + "/" + name; }

private:
    std::string path_;
};
