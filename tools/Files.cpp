/*
 * Reads and writes whole files byte for byte, in binary mode so that line ends stay as they are.
 */
#include "tools/Files.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

namespace tools {

std::string ReadFile(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) throw std::runtime_error("can't read " + file.string());
    return {std::istreambuf_iterator<char>(in), {}};
}

void WriteChanged(const std::filesystem::path& file, const std::string& text) {
    if (std::filesystem::exists(file) && ReadFile(file) == text) return;
    std::ofstream out(file, std::ios::binary);
    // Flushing here brings out errors that would otherwise pass unnoticed when the stream closes.
    if (!out.write(text.data(), std::streamsize(text.size())).flush())
        throw std::runtime_error("can't write " + file.string());
}

}   // namespace tools
