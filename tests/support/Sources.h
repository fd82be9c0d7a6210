#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

// A file of the repository, for tests that check rules which the compiler can't.
struct SourceFile {
    std::string Path, Text;

    // "src/Foo.cpp:12" for an offset into the text.
    std::string PlaceOf(size_t offset) const;
};

std::vector<SourceFile> SourceFiles(std::initializer_list<std::string_view> folders,
                                    std::initializer_list<std::string_view> extensions = {".h", ".cpp"});
