/*
 * Enciphers and deciphers table files, using the same key and start for every call and fetching
 * the key only when first needed.
 */
#include "framework/table/CryptoUtility.h"

#include "engine/crypto/Cipher.h"

#include <stdexcept>

namespace game {

CryptoUtility::CryptoUtility(std::function<std::string()> dataKey, std::string start)
    : _dataKey(std::move(dataKey)), _start(std::move(start)) {}

std::optional<std::string> CryptoUtility::Decrypt(std::string bytes) {
    std::optional<std::string> text = engine::DecryptCbc(std::move(bytes), Key(), _start);
    // The mark takes three bytes in UTF-8 and would otherwise become part of the first cell.
    if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
    return text;
}

std::string CryptoUtility::Encrypt(std::string text) {
    std::optional<std::string> bytes = engine::EncryptCbc(std::move(text), Key(), _start);
    if (!bytes) throw std::invalid_argument("table files need a data key of 32 and a start of 16 characters");
    return std::move(*bytes);
}

const std::string& CryptoUtility::Key() {
    // An empty _key means that it hasn't been fetched yet.
    if (_key.empty()) _key = _dataKey();
    return _key;
}

}   // namespace game
