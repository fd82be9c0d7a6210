#include "engine/crypto/Cipher.h"

#include <openssl/err.h>
#include <openssl/evp.h>

#include <climits>
#include <memory>

namespace engine {
namespace {

constexpr size_t blockSize = 16;
constexpr size_t keySize = 32;

using Cipher = std::unique_ptr<EVP_CIPHER, decltype(&EVP_CIPHER_free)>;
using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

// One context for each use and thread: setting another key costs little, looking the cipher up costs more than a block.
class Aes {
public:
    Aes(const char* name, bool encrypts)
        : _cipher(EVP_CIPHER_fetch(nullptr, name, nullptr), &EVP_CIPHER_free),
          _context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free) {
        EVP_CipherInit_ex2(_context.get(), _cipher.get(), nullptr, nullptr, encrypts, nullptr);
    }

    // Works in place on `text`, which must have room for the padding. Returns the new length.
    std::optional<size_t> Run(std::string& text, size_t length, std::string_view key, std::string_view start) {
        auto* bytes = reinterpret_cast<unsigned char*>(text.data());
        int body = 0;
        int rest = 0;
        const bool isDone = EVP_CipherInit_ex2(_context.get(), nullptr, Bytes(key),
                                               start.empty() ? nullptr : Bytes(start), -1, nullptr) &&
                            EVP_CipherUpdate(_context.get(), bytes, &body, bytes, int(length)) &&
                            EVP_CipherFinal_ex(_context.get(), bytes + body, &rest);
        if (isDone) return size_t(body) + size_t(rest);
        ERR_clear_error();   // a left-over error would confuse the next connection of this thread
        return std::nullopt;
    }

private:
    Cipher _cipher;
    Context _context;
};

std::optional<std::string> Encrypt(Aes& aes, std::string text, std::string_view key, std::string_view start) {
    if (key.size() != keySize || text.size() > INT_MAX - blockSize) return std::nullopt;
    const size_t length = text.size();
    text.resize(length + blockSize - length % blockSize);
    if (!aes.Run(text, length, key, start)) return std::nullopt;
    return text;
}

std::optional<std::string> Decrypt(Aes& aes, std::string text, std::string_view key, std::string_view start) {
    if (key.size() != keySize || text.empty() || text.size() % blockSize != 0 || text.size() > INT_MAX)
        return std::nullopt;
    const auto length = aes.Run(text, text.size(), key, start);
    if (!length) return std::nullopt;
    text.resize(*length);
    return text;
}

}   // namespace

std::optional<std::string> EncryptEcb(std::string text, std::string_view key) {
    thread_local Aes aes("AES-256-ECB", true);
    return Encrypt(aes, std::move(text), key, {});
}

std::optional<std::string> DecryptEcb(std::string text, std::string_view key) {
    thread_local Aes aes("AES-256-ECB", false);
    return Decrypt(aes, std::move(text), key, {});
}

std::optional<std::string> EncryptCbc(std::string text, std::string_view key, std::string_view start) {
    thread_local Aes aes("AES-256-CBC", true);
    if (start.size() != blockSize) return std::nullopt;
    return Encrypt(aes, std::move(text), key, start);
}

std::optional<std::string> DecryptCbc(std::string text, std::string_view key, std::string_view start) {
    thread_local Aes aes("AES-256-CBC", false);
    if (start.size() != blockSize) return std::nullopt;
    return Decrypt(aes, std::move(text), key, start);
}

}   // namespace engine
