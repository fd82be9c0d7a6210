#include "engine/crypto/Digest.h"

#include <openssl/evp.h>

#include <array>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <memory>

namespace engine {
namespace {

class Md5Sum {
public:
    Md5Sum() : _context(EVP_MD_CTX_new(), &EVP_MD_CTX_free) { EVP_DigestInit_ex(_context.get(), EVP_md5(), nullptr); }

    void Add(std::string_view bytes) { EVP_DigestUpdate(_context.get(), bytes.data(), bytes.size()); }

    std::string Text() {
        std::array<unsigned char, 16> sum{};
        EVP_DigestFinal_ex(_context.get(), sum.data(), nullptr);
        std::string text;
        for (const unsigned char byte : sum) {
            text += "0123456789abcdef"[byte >> 4];
            text += "0123456789abcdef"[byte & 15];
        }
        return text;
    }

private:
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> _context;
};

}   // namespace

std::string Md5(std::string_view bytes) {
    Md5Sum sum;
    sum.Add(bytes);
    return sum.Text();
}

Result<std::string> Md5OfFile(const std::filesystem::path& file) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> input(std::fopen(file.c_str(), "rb"), &std::fclose);
    if (!input) return Failure{"cannot open " + file.string() + ": " + std::strerror(errno)};

    Md5Sum sum;
    std::array<char, 64 * 1024> buffer;
    while (const size_t length = std::fread(buffer.data(), 1, buffer.size(), input.get()))
        sum.Add({buffer.data(), length});
    if (std::ferror(input.get())) return Failure{"cannot read " + file.string() + ": " + std::strerror(errno)};
    return sum.Text();
}

}   // namespace engine
