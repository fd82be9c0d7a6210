#pragma once

#include <stdlib.h>

#include <filesystem>
#include <stdexcept>
#include <string>

// An empty folder that goes with everything in it at the end of the test.
class TempFolder {
public:
    TempFolder() {
        std::string name = std::filesystem::temp_directory_path() / "test-XXXXXX";
        if (!mkdtemp(name.data())) throw std::runtime_error("no folder for the test");
        _path = name;
    }
    ~TempFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(_path, ignored);
    }
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;

    const std::filesystem::path& Path() const { return _path; }
    std::filesystem::path operator/(const std::filesystem::path& name) const { return _path / name; }

private:
    std::filesystem::path _path;
};
