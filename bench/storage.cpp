// Saving and reading: ciphers, and what a commit costs the frame and the disk.
#include "Ratio.h"

#include "engine/crypto/Cipher.h"
#include "engine/storage/Database.h"

#include <openssl/evp.h>
#include <unistd.h>

#include <filesystem>
#include <string>

using namespace engine;

namespace {

const std::string key(32, 'k');
const std::string start(16, 's');

const unsigned char* Bytes(const std::string& text) { return reinterpret_cast<const unsigned char*>(text.data()); }

// The floor: a copy of the text, and the cipher alone upon it, with its key set.
double BareDecipher(const EVP_CIPHER* cipher, const std::string& secret, int calls) {
    EVP_CIPHER_CTX* context = EVP_CIPHER_CTX_new();
    EVP_DecryptInit_ex(context, cipher, nullptr, Bytes(key), Bytes(start));
    const double time = bench::Median(15, calls, [&] {
        std::string text = secret;
        auto* bytes = reinterpret_cast<unsigned char*>(text.data());
        int length = 0;
        EVP_DecryptUpdate(context, bytes, &length, bytes, int(text.size()));
        bench::Keep(text);
    });
    EVP_CIPHER_CTX_free(context);
    return time;
}

bool Ciphers() {
    const std::string table = EncryptCbc(std::string(4 << 20, 't'), key, start).value();
    const std::string block = EncryptEcb(std::string(1000, 'b'), key).value();
    const double ofTable = bench::Median(15, 5, [&] { bench::Keep(DecryptCbc(table, key, start)); });
    const double ofBlock = bench::Median(15, 10'000, [&] { bench::Keep(DecryptEcb(block, key)); });
    const bool isTableFast = bench::Report(
        "decipher a table of 4 MB", ofTable / BareDecipher(EVP_aes_256_cbc(), table, 5), 1.2, "x copy and cipher");
    const bool isBlockFast = bench::Report(
        "decipher a block of 1 KB", ofBlock / BareDecipher(EVP_aes_256_ecb(), block, 10'000), 2.5, "x copy and cipher");
    return isTableFast && isBlockFast;
}

void Save(Database& database, int32_t row, bool waits) {
    Transaction save(database);
    static_cast<void>(save.Put("Items_DB", row, std::string(6000, 'r')));
    waits ? static_cast<void>(save.CommitNow()) : save.Commit();
}

bool Commits() {
    const auto folder = std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()));
    auto database = *Database::Open(folder, "player");
    const double onDisk = bench::Median(25, 1, [&] { Save(*database, 1, true); });
    const double ofPlayer = bench::Median(25, 1, [&] {
        for (int32_t row = 1; row < 60; ++row) Save(*database, row, false);
        Save(*database, 60, true);
    });
    const double inFrame = bench::Median(25, 20, [&] { Save(*database, 1, false); });
    database.reset();
    std::filesystem::remove_all(folder);

    const bool isFrameFree =
        bench::Report("the frame's part of a commit", 1000 * inFrame / onDisk, 5, "thousandths of the disk's");
    const bool isTogether = bench::Report("60 commits of one frame", ofPlayer / onDisk, 4, "x one commit");
    return isFrameFree && isTogether;
}

}   // namespace

int main() {
    const bool areCiphersFast = Ciphers();
    return Commits() && areCiphersFast ? 0 : 1;
}
