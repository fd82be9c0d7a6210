/*
 * Walks an LMDB file page by page with ordinary reads and reports whether its structure holds
 * together. NewestMeta picks the newer of the two headers and sets the page size that later reads
 * need; then the tree of rows and the tree of free pages are descended. Both walks mark pages in
 * one shared list, so a page that is in use and also listed as free counts as damage. A failed
 * condition throws Damaged, which IsLmdbFileDamaged turns into its result.
 */
#include "engine/storage/FileCheck.h"

#include "engine/storage/TableFile.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <fstream>
#include <string>
#include <vector>

namespace engine {
namespace {

static_assert(MDB_VERSION_MAJOR == 0 && MDB_VERSION_MINOR == 9 && sizeof(size_t) == 8 &&
                  std::endian::native == std::endian::little,
              "the structs below describe the file format of this LMDB version and platform");

struct PageHead {
    uint64_t number;
    uint16_t unused, kind;
    uint16_t lower, upper;   // the free space between the node offsets and the nodes

    // An overflow page has no nodes, so the same four bytes hold its page count: lower 3 and upper
    // 0 mean 3 pages, lower 0 and upper 1 mean 65536.
    uint32_t OverflowPages() const { return lower | uint32_t(upper) << 16; }
};
constexpr uint16_t branchPage = 1, leafPage = 2, overflowPage = 4, metaPage = 8;

struct Tree {
    uint32_t pageSize;   // only in the free list's tree
    uint16_t flags, depth;
    uint64_t branchPages, leafPages, overflowPages, entries, root;
};
constexpr uint64_t noPage = ~uint64_t(0);
constexpr uint16_t deepestTree = 32;

// Pages 0 and 1. Commits write them in turn.
struct Meta {
    PageHead head;
    uint32_t magic, version;
    uint64_t address, mapSize;
    Tree freeList, rows;
    uint64_t lastPage, commit;
};

struct Node {
    uint32_t size;   // of the value; in a branch, the low half of the child's page number
    uint16_t flags, keySize;
};
constexpr uint16_t valueOverflows = 1;

struct Damaged {};

void Require(bool condition) {
    if (!condition) throw Damaged();
}

// Copies the value out, as the bytes need not be aligned for T. A value that runs past the end is
// damage.
template <class T>
T At(std::string_view bytes, size_t offset) {
    Require(offset + sizeof(T) <= bytes.size());
    T value;
    std::memcpy(&value, bytes.data() + offset, sizeof value);
    return value;
}

class Checker {
public:
    Checker(std::ifstream& file, uint64_t size, FunctionRef<bool(std::string_view)> isProperKey)
        : _file(file), _size(size), _isProperKey(isProperKey) {}

    void Check() {
        const Meta meta = NewestMeta();
        Require(meta.freeList.flags == MDB_INTEGERKEY && meta.rows.flags == 0);
        // Keeps the list of claimed pages small whatever the file says: with pages of 4096 bytes,
        // lastPage must be below 524288.
        Require(meta.lastPage >= 1 && meta.lastPage < TableFile::MostBytes / _pageSize);
        _isClaimed.resize(meta.lastPage + 1);
        _isClaimed[0] = _isClaimed[1] = true;
        Require(CheckTree(meta.rows, false) == meta.rows.entries);
        CheckTree(meta.freeList, true);
    }

private:
    // What one walk carries from leaf to leaf. lastKey is the latest entry's key and lowestNextKey
    // the latest branch key, which the entries after it may not fall below.
    struct Walk {
        bool isFreeList;
        std::string lastKey = {}, lowestNextKey = {};
        uint64_t entries = 0;
    };

    std::string Read(uint64_t offset, size_t size) {
        Require(offset + size <= _size);
        std::string bytes(size, '\0');
        Require(_file.seekg(std::streamoff(offset)).read(bytes.data(), std::streamsize(size)).good());
        return bytes;
    }

    Meta ReadMeta(uint64_t offset) {
        const auto meta = At<Meta>(Read(offset, sizeof(Meta)), 0);
        Require(meta.head.kind == metaPage && meta.magic == 0xBEEFC0DE && meta.version == 1);
        return meta;
    }

    Meta NewestMeta() {
        const Meta even = ReadMeta(0);
        _pageSize = even.freeList.pageSize;
        Require(std::has_single_bit(_pageSize) && _pageSize >= 512 && _pageSize <= 32768 && _size >= 2 * _pageSize);
        const Meta odd = ReadMeta(_pageSize);
        // A new file has commit 0 in both. Otherwise page 0 holds the even commits and page 1 the
        // odd ones, one apart: 6 and 7 make page 1 the newer, 8 and 7 page 0.
        const bool isNew = even.commit == 0 && odd.commit == 0;
        const bool areInTurn = odd.commit == even.commit + 1 || odd.commit + 1 == even.commit;
        Require(odd.freeList.pageSize == _pageSize && even.commit % 2 == 0 && (isNew || areInTurn));
        return even.commit < odd.commit ? odd : even;
    }

    // Each page may be used only once, which also rules out cycles.
    void Claim(uint64_t page) {
        Require(page < _isClaimed.size() && !_isClaimed[page]);
        _isClaimed[page] = true;
    }

    // Returns the number of entries.
    uint64_t CheckTree(const Tree& tree, bool isFreeList) {
        // The depth limit bounds the recursion of CheckPage.
        Require(tree.depth <= deepestTree && (tree.root == noPage) == (tree.depth == 0));
        Walk walk{isFreeList};
        if (tree.root != noPage) CheckPage(tree.root, tree.depth, walk);
        return walk.entries;
    }

    // The depth falls by one per level and must be 1 exactly at the leaves, so leaves at different
    // heights are damage. Claiming before reading keeps the number within lastPage, so that the
    // offset can't overflow.
    void CheckPage(uint64_t number, int depth, Walk& walk) {
        Claim(number);
        const std::string page = Read(number * _pageSize, _pageSize);
        const auto head = At<PageHead>(page, 0);
        const bool isLeaf = depth == 1;
        Require(head.number == number && head.kind == (isLeaf ? leafPage : branchPage));
        Require(head.lower > sizeof head && head.lower % 2 == 0 && head.lower <= head.upper && head.upper % 2 == 0);
        // The two-byte node offsets follow the head directly: a lower of 22 means (22 - 16) / 2 =
        // 3 nodes.
        const size_t count = (head.lower - sizeof head) / 2;
        Require(isLeaf || walk.isFreeList || count > 1);

        std::vector<std::pair<size_t, size_t>> extents;
        for (size_t i = 0; i < count; ++i) {
            const size_t begin = At<uint16_t>(page, sizeof head + 2 * i);
            const auto node = At<Node>(page, begin);
            // An overflowing value leaves only the 8-byte number of its first page in the leaf;
            // node.size is then the length stored over there.
            const size_t valueSize = !isLeaf ? 0 : node.flags == valueOverflows ? sizeof(uint64_t) : node.size;
            const size_t end = begin + sizeof node + node.keySize + valueSize;
            Require(begin >= head.upper && begin % 2 == 0 && end <= page.size());
            extents.emplace_back(begin, end);

            const std::string_view key = std::string_view(page).substr(begin + sizeof node, node.keySize);
            if (isLeaf) {
                CheckEntry(node, key, std::string_view(page).substr(end - valueSize, valueSize), walk);
                continue;
            }
            if (i > 0) {   // the first key of a branch has no meaning
                // Keys to the left must be smaller than this one. Those to the right must be at
                // least as large, which CheckEntry tests.
                walk.lowestNextKey = Sortable(key, walk);
                Require(walk.lastKey < walk.lowestNextKey);
            }
            // A child's page number has 48 bits: node.size gives the low 32 and the flags the high
            // 16.
            CheckPage(node.size | uint64_t(node.flags) << 32, depth - 1, walk);
        }
        // The offsets are in key order, which need not be the order of the nodes in the page, so
        // overlaps show only after sorting.
        std::ranges::sort(extents);
        for (size_t i = 1; i < count; ++i) Require(extents[i - 1].second <= extents[i].first);
    }

    // The keys of the free list are numbers.
    static std::string Sortable(std::string_view key, const Walk& walk) {
        if (!walk.isFreeList) return std::string(key);
        Require(key.size() == sizeof(uint64_t));
        // Reverses the little-endian bytes so that comparing strings compares numbers. Unreversed,
        // 256 (00 01 ...) would sort before 1 (01 00 ...).
        return {key.rbegin(), key.rend()};
    }

    void CheckEntry(const Node& node, std::string_view key, std::string_view value, Walk& walk) {
        std::string sortable = Sortable(key, walk);
        // The strict comparison rules out duplicate keys and an empty first key.
        Require(walk.lastKey < sortable && walk.lowestNextKey <= sortable && node.flags <= valueOverflows);
        walk.lastKey = std::move(sortable);
        ++walk.entries;

        const bool overflows = node.flags == valueOverflows;
        const uint64_t offset = overflows ? ClaimOverflow(At<uint64_t>(value, 0), node.size) : 0;
        if (walk.isFreeList)
            ClaimFreePages(overflows ? Read(offset, node.size) : std::string(value));
        else
            Require(_isProperKey(key));
    }

    // Returns where the value starts in the file.
    uint64_t ClaimOverflow(uint64_t first, size_t valueSize) {
        Claim(first);
        const auto head = At<PageHead>(Read(first * _pageSize, sizeof(PageHead)), 0);
        Require(head.number == first && head.kind == overflowPage);
        // Only the first page has a head, so a value of 5000 bytes needs 16 + 5000 <= 2 * 4096,
        // thus two pages of 4096. A page count of 0 fails here as well.
        Require(sizeof head + valueSize <= head.OverflowPages() * _pageSize);
        Require((first + head.OverflowPages()) * _pageSize <= _size);
        for (uint64_t i = 1; i < head.OverflowPages(); ++i) Claim(first + i);
        return first * _pageSize + sizeof head;
    }

    // A count, then page numbers in descending order. They may be beyond the end of the file.
    void ClaimFreePages(const std::string& list) {
        uint64_t previous = noPage;
        // A count that is too large fails in At once the list runs out. The list 2, 9, 5 claims
        // pages 9 and 5.
        for (uint64_t i = 0, count = At<uint64_t>(list, 0); i < count; ++i) {
            const auto page = At<uint64_t>(list, (i + 1) * sizeof(uint64_t));
            Require(page < previous);
            previous = page;
            Claim(page);
        }
    }

    std::ifstream& _file;
    uint64_t _size;
    FunctionRef<bool(std::string_view)> _isProperKey;
    uint64_t _pageSize = 0;
    std::vector<bool> _isClaimed;   // by page number
};

}   // namespace

bool IsLmdbFileDamaged(const std::filesystem::path& file, FunctionRef<bool(std::string_view key)> isProperKey) {
    std::error_code error;
    const auto size = std::filesystem::file_size(file, error);
    std::ifstream input(file, std::ios::binary);
    if (error || size == 0 || !input) return false;
    try {
        Checker(input, size, isProperKey).Check();
        return false;
    } catch (const Damaged&) {
        return true;
    }
}

}   // namespace engine
