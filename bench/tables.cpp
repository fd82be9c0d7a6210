// Loading a config table of 20,000 rows x 25 columns. The floor: deciphering its text and finding the separators.
#include "Ratio.h"
#include "framework/table/TableReader.h"

#pragma GCC diagnostic ignored "-Wmaybe-uninitialized"   // inside the intrinsics
#ifdef __x86_64__
#include <immintrin.h>
#endif
#include <malloc.h>
#include <openssl/evp.h>

#include <fmt/format.h>

#include <cstdio>
#include <random>

using namespace game;

namespace {

constexpr int rowCount = 20'000, columnCount = 25;

struct SampleCfg {
    using KeyType = int;

    int Ints[12] = {};
    float Floats[4] = {};
    std::string_view Texts[6];
    CfgArray<int> Arrays[3];

    static const TableLayout& Layout();
};

const TableLayout& SampleCfg::Layout() {
    static std::vector<std::string> names;
    static const std::vector<Column> columns = [] {
        std::vector<Column> made;
        const auto add = [&](int count, ColumnType type, size_t offset, size_t size) {
            for (int i = 0; i < count; ++i) made.push_back({"", type, uint32_t(offset + size_t(i) * size)});
        };
        add(12, ColumnType::Int, offsetof(SampleCfg, Ints), sizeof(int));
        add(4, ColumnType::Float, offsetof(SampleCfg, Floats), sizeof(float));
        add(6, ColumnType::String, offsetof(SampleCfg, Texts), sizeof(std::string_view));
        add(3, ColumnType::IntArray, offsetof(SampleCfg, Arrays), sizeof(CfgArray<int>));
        for (size_t i = 0; i < made.size(); ++i) names.push_back("Column" + std::to_string(i));
        for (size_t i = 0; i < made.size(); ++i) made[i].Name = names[i];
        return made;
    }();
    static const TableLayout layout{"SampleCfg", "Sample", sizeof(SampleCfg), columns};
    return layout;
}

std::string MakeText() {
    std::string text;
    for (const Column& column : SampleCfg::Layout().Columns) text.append(column.Name) += '^';
    text.back() = '\n';
    text += "\n";
    std::minstd_rand chance(42);
    const auto random = [&](int from, int to) { return from + int(chance() % unsigned(to - from)); };
    for (int row = 0; row < rowCount; ++row) {
        for (int c = 0; c < columnCount; ++c) {
            if (c == 0)
                text += std::to_string(100000 + row);
            else if (c < 12)
                text += std::to_string(random(0, c % 2 ? 10 : 20000));
            else if (c < 16)
                text += fmt::format("{}.{}", random(0, 100), random(1, 99));
            else if (c >= 22)
                text += fmt::format("{};{};{}", random(0, 10000), random(0, 10000), random(0, 10000));
            else if (c % 2)
                for (int k = random(8, 24); k > 0; --k) text += char(random('a', 'z'));
            text += c + 1 < columnCount ? '^' : '\n';
        }
    }
    return text;
}

// The place of every separator. IndexOf is the fastest way that this machine has.
size_t IndexPlain(const char* text, size_t size, uint32_t* out) {
    uint32_t* o = out;
    for (size_t i = 0; i < size; ++i)
        if (text[i] == '^' || text[i] == '\n') *o++ = uint32_t(i);
    return size_t(o - out);
}

#ifdef __x86_64__
__attribute__((target("avx512vbmi2,avx512bw,avx512vl,bmi,popcnt"))) size_t IndexFast(const char* text, size_t size,
                                                                                     uint32_t* out) {
    alignas(64) unsigned char iota[64];
    for (int k = 0; k < 64; ++k) iota[k] = static_cast<unsigned char>(k);
    const __m512i a = _mm512_set1_epi8('^'), b = _mm512_set1_epi8('\n'), order = _mm512_load_si512(iota);
    uint32_t* o = out;
    size_t i = 0;
    for (; i + 64 <= size; i += 64) {
        const __m512i v = _mm512_loadu_si512(text + i);
        const uint64_t m = _mm512_cmpeq_epi8_mask(v, a) | _mm512_cmpeq_epi8_mask(v, b);
        const int found = __builtin_popcountll(m);
        const __m512i at = _mm512_maskz_compress_epi8(m, order);
        _mm512_storeu_si512(
            o, _mm512_add_epi32(_mm512_set1_epi32(int(i)), _mm512_cvtepu8_epi32(_mm512_castsi512_si128(at))));
        if (found > 16) {
            alignas(64) unsigned char rest[64];
            _mm512_store_si512(rest, at);
            for (int k = 16; k < found; ++k) o[k] = uint32_t(i) + rest[k];
        }
        o += found;
    }
    for (; i < size; ++i)
        if (text[i] == '^' || text[i] == '\n') *o++ = uint32_t(i);
    return size_t(o - out);
}
const auto IndexOf = __builtin_cpu_supports("avx512vbmi2") ? IndexFast : IndexPlain;
#else
const auto IndexOf = IndexPlain;
#endif

}   // namespace

int main() {
    // Freed memory stays with the process, as it does in a game that runs: the figures leave out its first touch.
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
    mallopt(M_TRIM_THRESHOLD, 1 << 30);

    const std::string text = MakeText(), key(32, 'k'), start(16, 's');
    const std::string cipher = CryptoUtility([&] { return key; }, start).Encrypt(text);

    std::string plain(cipher.size() + 32, '\0');
    std::vector<uint32_t> index(size_t(rowCount + 2) * columnCount + 64);
    EVP_CIPHER_CTX* context = EVP_CIPHER_CTX_new();
    const double floor = bench::Median(50, 1, [&] {
        auto* const out = reinterpret_cast<unsigned char*>(plain.data());
        int size = 0, rest = 0;
        EVP_DecryptInit_ex(context, EVP_aes_256_cbc(), nullptr, reinterpret_cast<const unsigned char*>(key.data()),
                           reinterpret_cast<const unsigned char*>(start.data()));
        EVP_DecryptUpdate(context, out, &size, reinterpret_cast<const unsigned char*>(cipher.data()),
                          int(cipher.size()));
        EVP_DecryptFinal_ex(context, out + size, &rest);
        bench::Keep(IndexOf(plain.data(), size_t(size + rest), index.data()));
    });
    EVP_CIPHER_CTX_free(context);

    size_t rows = 0;
    const double load = bench::Median(50, 1, [&] {
        TableReader reader([&](const std::string&) { return cipher; }, nullptr, {[&] { return key; }, start});
        rows = reader.GetTable<SampleCfg>().size();
    });
    const double parse = bench::Median(50, 1, [&] { bench::Keep(TableRows(SampleCfg::Layout(), text, "").Size()); });
    std::printf("%zu rows, %.1f MB: floor %.0f us, load %.0f us, of it parse %.0f us\n", rows,
                double(text.size()) / 1e6, floor / 1e3, load / 1e3, parse / 1e3);
    return bench::Report("load a table / decipher it and find separators", load / floor, 7, "x") && rows == rowCount
               ? 0
               : 1;
}
