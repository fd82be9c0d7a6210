#include "engine/crypto/Base64.h"
#include "engine/crypto/Cipher.h"
#include "engine/crypto/Compression.h"
#include "engine/crypto/Digest.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>
#include <openssl/err.h>

#include <fstream>

namespace {

std::string FromHex(std::string_view digits) {
    std::string bytes;
    for (size_t i = 0; i < digits.size(); i += 2)
        bytes += char(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16));
    return bytes;
}

// The published AES-256 examples: a key, a start vector and the first block.
const std::string key = FromHex("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4");
const std::string start = FromHex("000102030405060708090a0b0c0d0e0f");
const std::string block = FromHex("6bc1bee22e409f96e93d7e117393172a");

}   // namespace

TEST(Cipher, KnownBlocks) {
    EXPECT_EQ(engine::EncryptEcb(block, key)->substr(0, 16), FromHex("f3eed1bdb5d2a03c064b5a7e3db181f8"));
    EXPECT_EQ(engine::EncryptCbc(block, key, start)->substr(0, 16), FromHex("f58c4c04d6e5f1ba779eabfb5f7bfbd6"));
}

TEST(Cipher, GivesBackEveryLength) {
    for (const size_t length : {0, 1, 15, 16, 17, 4096, 100'001}) {
        const std::string text(length, 'x');
        EXPECT_EQ(engine::DecryptEcb(engine::EncryptEcb(text, key).value(), key), text) << length;
        EXPECT_EQ(engine::DecryptCbc(engine::EncryptCbc(text, key, start).value(), key, start), text) << length;
    }
}

TEST(Cipher, RefusesWhatItCannotDecipher) {
    const std::string secret = engine::EncryptEcb("{\"Ver\":3}", key).value();
    const std::string otherKey(32, 'k');
    EXPECT_FALSE(engine::DecryptEcb(secret, otherKey));
    EXPECT_FALSE(engine::DecryptEcb(secret.substr(1), key));
    EXPECT_FALSE(engine::DecryptEcb("", key));
    EXPECT_FALSE(engine::DecryptEcb(secret, "short"));
    EXPECT_FALSE(engine::DecryptCbc(secret, key, "short"));
    EXPECT_EQ(ERR_peek_error(), 0u) << "an error left behind fails the next connection";
    EXPECT_TRUE(engine::DecryptEcb(secret, key)) << "a failure must not spoil the next call";
}

TEST(Digest, TextAndFileAgree) {
    EXPECT_EQ(engine::Md5("海怪"), "71d500e72d44ae13693bd8c638e4864f");
    const TempFolder folder;
    const std::string bytes(200'000, 'm');
    std::ofstream(folder / "pack.zip") << bytes;
    EXPECT_EQ(*engine::Md5OfFile(folder / "pack.zip"), engine::Md5(bytes));
    EXPECT_FALSE(engine::Md5OfFile(folder / "missing"));
    EXPECT_FALSE(engine::Md5OfFile(folder.Path()));
}

TEST(Base64, KnownTexts) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}, {"\xfb\xff\xfe", "+//+"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(engine::ToBase64(bytes), text);
        EXPECT_EQ(engine::FromBase64(text), bytes);
    }
    for (const char* bad : {"Zg", "Zg=", "Z===", "====", "Zg==Zg==", "Zm9v\n", "Zm-_", " Zm9v", "Zm\xc3\xa9"})
        EXPECT_FALSE(engine::FromBase64(bad)) << bad;
}

TEST(Gzip, GivesBackTheBytesOrNone) {
    for (const std::string& text : {std::string(), std::string("海怪"), std::string(3'000'000, 'a')}) {
        const std::string packed = engine::Gzip(text);
        EXPECT_EQ(engine::Gunzip(packed), text);
        EXPECT_FALSE(engine::Gunzip(packed.substr(0, packed.size() - 1)));
        EXPECT_FALSE(engine::Gunzip(packed + "x"));
    }
    std::string damaged = engine::Gzip("a text that is long enough");
    damaged[12] ^= 1;
    EXPECT_FALSE(engine::Gunzip(damaged));
    EXPECT_FALSE(engine::Gunzip("plain text, not packed at all"));
    EXPECT_FALSE(engine::Gunzip(engine::Gzip(std::string(1001, 'a')), 1000));
}
