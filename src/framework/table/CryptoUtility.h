#pragma once

#include <functional>
#include <optional>
#include <string>

namespace game {

// The cipher of table files: AES-256 in CBC mode under the data key of the build.
class CryptoUtility {
public:
    // `dataKey` is called once, on first use, and its key is kept. The key has 32 characters, `start` 16.
    CryptoUtility(std::function<std::string()> dataKey, std::string start);

    // The plain text without a byte-order mark; nullopt for bytes that were enciphered otherwise.
    std::optional<std::string> Decrypt(std::string bytes);

    // Used by the packer; the running game never calls it.
    std::string Encrypt(std::string text);

private:
    const std::string& Key();

    std::function<std::string()> _dataKey;
    std::string _key;
    std::string _start;
};

}   // namespace game
