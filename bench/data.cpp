// What saving costs the running game.
#include "Ratio.h"
#include "engine/json/Json.h"
#include "engine/storage/Database.h"

#include "data/hero/HeroData.h"
#include "data/record/DBNameConfig.h"
#include "data/save/LocalDataManager.h"
#include "data/save/SaveFormat.h"
#include "data/save/SaveParams.h"
#include "engine/core/task/Loop.h"
#include "engine/core/task/Post.h"
#include "framework/ZaveDedi.h"

#include <lmdb.h>
#include <openssl/evp.h>

#include <charconv>
#include <cstring>
#include <filesystem>
#include <thread>

using namespace game;

namespace {

// Measures what saving costs at three sizes: one changed property, one record written to disk, and
// the whole player saved while frames run. ByHand is the floor for the record and does the same
// work with direct calls to the cipher and LMDB. Block and Heroes fill the store with data of a
// fixed size. main sets the folder and the key before it opens the store, and hooks the store's
// update to the loop, so saving moves on only when WholePlayer runs frames.
const std::string key = "0123456789abcdef0123456789abcdef";

const std::string& NameOfProperty(size_t place) {
    // Built on the first call and then left alone, so the references handed out stay valid. A
    // place must be below 90, which is just what the largest block uses: 60 + 10 + 20.
    static std::vector<std::string> names = [] {
        std::vector<std::string> made;
        for (int i = 0; i < 90; ++i) made.push_back((i % 3 ? "property" : "longerPropertyName") + std::to_string(i));
        return made;
    }();
    return names[place];
}

// As large as the player's record: 60 numbers, 10 texts and 20 lists. The others have a fifth of that.
template <size_t N>
class Block : public DataBlock {
public:
    Block() : DataBlock(DBNameConfig::GetAllDBNameList()[N]) {
        constexpr size_t share = N == 0 ? 1 : 5;
        // Runs on through the three loops, so the names follow in the order numbers, texts, lists.
        // ByHand::Text counts in the same order and must change with it.
        size_t name = 0;
        for (size_t i = 0; i < 60 / share; ++i) Declare(Numbers, name, int(i * 7919 * i));
        for (size_t i = 0; i < 10 / share; ++i) Declare(Texts, name, std::string(16, char('a' + i)));
        for (size_t i = 0; i < 20 / share; ++i) Declare(Lists, name, std::vector<int>(8, int(i * 541)));
    }
    std::vector<std::unique_ptr<Property<int>>> Numbers;
    std::vector<std::unique_ptr<Property<std::string>>> Texts;
    std::vector<std::unique_ptr<Property<std::vector<int>>>> Lists;

private:
    template <class T>
    void Declare(std::vector<std::unique_ptr<Property<T>>>& properties, size_t& name, T value) {
        properties.push_back(std::make_unique<Property<T>>(this, NameOfProperty(name++), std::move(value)));
    }
};

class Heroes : public DataBlock {
public:
    Heroes() : DataBlock(DBNameConfig::HeroSystemName) {
        for (int i = 0; i < 500; ++i) {
            auto hero = std::make_shared<HeroData>();
            // Counting from 100 to 599 keeps the ending at three digits, so all ids are different
            // and equally long.
            hero->Uid = "0b8a7c1e-1f5d-4a52-9a3e-6d2f4c7b9" + std::to_string(100 + i);
            hero->Cid = 501001 + i;
            hero->CardDressedIndex = {{0, 4}, {2, 1}};
            AllHeros.Edit().Set(hero->Uid, hero);
        }
    }
    Property<engine::OrderedMap<std::string, std::shared_ptr<HeroData>>> AllHeros{this, "AllHeros"};
};

// The floor: known keys and values straight into a buffer, the cipher and the database called directly.
class ByHand {
public:
    explicit ByHand(const std::filesystem::path& folder) {
        // LMDB opens only a folder that exists.
        std::filesystem::create_directories(folder);
        mdb_env_create(&_environment);
        mdb_env_set_mapsize(_environment, 64 << 20);
        mdb_env_open(_environment, folder.c_str(), 0, 0600);
        // Sets the cipher and the key once. It reads 32 bytes from the key, whatever its length.
        EVP_EncryptInit_ex(_cipher, EVP_aes_256_ecb(), nullptr, reinterpret_cast<const unsigned char*>(key.data()),
                           nullptr);
    }
    ~ByHand() {
        EVP_CIPHER_CTX_free(_cipher);
        mdb_env_close(_environment);
    }

    // Leaves the finished row in _row for Commit and returns its length. The buffers aren't
    // checked for room, so a much larger block needs larger ones.
    int Text(const Block<0>& block) {
        char* at = _json;
        size_t name = 0;
        const auto put = [&](std::string_view text) { std::memcpy(at, text.data(), text.size()), at += text.size(); };
        const auto number = [&](int value) { at = std::to_chars(at, at + 16, value).ptr, *at++ = ','; };
        const auto begin = [&] { *at++ = '"', put(NameOfProperty(name++)), put("\":"); };
        *at++ = '{';
        for (const auto& each : block.Numbers) begin(), number(*each);
        // Written without escapes, which will do because the texts are runs of one letter.
        for (const auto& each : block.Texts) begin(), *at++ = '"', put(each->Get()), put("\",");
        for (const auto& each : block.Lists) {
            begin(), *at++ = '[';
            for (const int value : each->Get()) number(value);
            // Turns the comma after the last number into the bracket, so "[0,541," would end as
            // "[0,541]". An empty list would lose its opening bracket instead.
            at[-1] = ']', *at++ = ',';
        }
        at[-1] = '}';
        int size = 0, rest = 0;
        // With all arguments null, it keeps the cipher and the key but starts a new message, which
        // is needed after the last one was finished.
        EVP_EncryptInit_ex(_cipher, nullptr, nullptr, nullptr, nullptr);
        EVP_EncryptUpdate(_cipher, _bytes, &size, reinterpret_cast<unsigned char*>(_json), int(at - _json));
        // Adds the padding, 1 to 16 bytes: a text of 100 bytes becomes 112, and those become 152
        // characters in base64.
        EVP_EncryptFinal_ex(_cipher, _bytes + size, &rest);
        return EVP_EncodeBlock(_row, _bytes, size + rest);
    }
    // Expects the size that Text has just returned, since it stores that many bytes of _row. Each
    // call is a transaction of its own and replaces the row under key 0.
    void Commit(int size) {
        MDB_txn* transaction = nullptr;
        MDB_dbi tree = 0;
        int number = 0;
        MDB_val name{sizeof number, &number}, value{size_t(size), _row};
        mdb_txn_begin(_environment, nullptr, 0, &transaction);
        mdb_dbi_open(transaction, nullptr, 0, &tree);
        mdb_put(transaction, tree, &name, &value, 0);
        mdb_txn_commit(transaction);
    }

private:
    MDB_env* _environment = nullptr;
    EVP_CIPHER_CTX* _cipher = EVP_CIPHER_CTX_new();
    char _json[1 << 15];
    unsigned char _bytes[1 << 15], _row[1 << 16];
};

bool OneProperty(Block<0>& record) {
    Property<int>& property = *record.Numbers[7];
    int value = 0;
    // Counts up, so each assignment brings a new value.
    const double ns = bench::Median(21, 10000, [&] { property = ++value; });
    return bench::Report("one changed property", ns / 1000, 1, "us");
}

bool OneBlock(Block<0>& record, const std::filesystem::path& folder) {
    ByHand hand(folder / "hand");
    // Keep uses the result, so the compiler can't drop the work.
    const double textByHand = bench::Median(21, 500, [&] { bench::Keep(hand.Text(record)); });
    const double text = bench::Median(21, 500, [&] { bench::Keep(ToRow(record.ToJSON(), key).size()); });
    const double byHand = bench::Median(21, 10, [&] { hand.Commit(hand.Text(record)); });

    const auto database = engine::Database::Open(folder, "block");
    const double ours = bench::Median(21, 10, [&] {
        engine::Transaction save(**database);
        // A failed write could be quick and flatter the figure, so the run ends here.
        if (!save.Put(record.Name(), 0, ToRow(record.ToJSON(), key)) || !save.CommitNow()) std::abort();
    });
    std::printf("     text and cipher of the record %.1f us, by hand %.1f us\n", text / 1000, textByHand / 1000);
    return bench::Report("write the player's record, to by hand", ours / byHand, 2, "x");
}

template <size_t... N>
void ChangeAll(LocalDataManager& store, std::index_sequence<N...>) {
    (store.GetData<Block<N>>().OnPropertyChanged(), ...);
    store.GetData<Heroes>().OnPropertyChanged();
}

// The longest frame while all blocks change and are saved, again and again.
bool WholePlayer(LocalDataManager& store, engine::Loop& loop) {
    double longest = 0;
    for (int i = 0; i < 600; ++i) {
        // Frames 0, 100 and so on up to 500 follow a change of 39 blocks and the heroes, 40 in
        // all. The marking itself is outside the measured time.
        if (i % 100 == 0) ChangeAll(store, std::make_index_sequence<39>());
        const double spent = bench::Milliseconds([&] { loop.Frame(1 / 60.); });
        if (i > 100) longest = std::max(longest, spent);   // the first save warms up
        // The loop's time is virtual, so this pause gives work on other threads real time to go on
        // between frames.
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return bench::Report("longest frame of a save, 40 blocks, 500 heroes", longest, 16, "ms");
}

}   // namespace

int main() {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "bench-data";
    std::filesystem::remove_all(folder);
    bool isMet = true;
    {
        engine::Loop loop(engine::Loop::Time::Virtual);
        SaveParams::Ins().DataFolder = folder;
        SaveParams::Ins().DataKey = key;
        ZaveDedi::SetUID("player");
        LocalDataManager store;
        if (!store.InitDB()) return 1;
        store.SetEnabled(true);
        // Declared after the store, so it is dropped first and no frame can call a store that is
        // gone.
        const auto update = engine::Loop::At(engine::Step::Frame).Add([&] { store.OnUpdate(); });
        auto& record = store.GetData<Block<0>>();
        isMet &= OneProperty(record);
        isMet &= OneBlock(record, folder);
        isMet &= WholePlayer(store, loop);
    }
    // The block above has closed the store and the loop by now, so the folder is no longer in use
    // by them.
    std::filesystem::remove_all(folder);
    return isMet ? 0 : 1;
}
