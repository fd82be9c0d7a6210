/*
 * Turns JSON text into enciphered Base64 rows and back. The batch functions put gzip around the
 * row functions, so the cipher and the coding are handled in one place. On the way back, a step
 * that yields nullopt ends the chain.
 */
#include "data/save/SaveFormat.h"

#include "engine/crypto/Base64.h"
#include "engine/crypto/Cipher.h"
#include "engine/crypto/Compression.h"

#include <stdexcept>

namespace game {

std::string ToRow(std::string json, std::string_view key) {
    const std::optional<std::string> enciphered = engine::EncryptEcb(std::move(json), key);
    if (!enciphered) throw std::logic_error("the key for saved data does not have 32 characters");
    return engine::ToBase64(*enciphered);
}

std::optional<std::string> FromRow(std::string_view row, std::string_view key) {
    std::optional<std::string> enciphered = engine::FromBase64(row);
    return enciphered ? engine::DecryptEcb(*std::move(enciphered), key) : std::nullopt;
}

// Compression comes first because enciphered bytes have hardly any repetition left to shrink.
std::string ToBatch(std::string_view json, std::string_view key) { return ToRow(engine::Gzip(json), key); }

std::optional<std::string> FromBatch(std::string_view batch, std::string_view key) {
    const std::optional<std::string> packed = FromRow(batch, key);
    return packed ? engine::Gunzip(*packed) : std::nullopt;
}

}   // namespace game
