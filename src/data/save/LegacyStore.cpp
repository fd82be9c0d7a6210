/*
 * Imports the plain-text store into the user's own database, once a claim inside the old store
 * names that user as heir. The claim is committed before any row is copied, and all copied tables
 * go into one transaction on the user's database. An interrupted import therefore leaves no
 * partial copy there, and the same user can run it again.
 */
#include "data/save/LegacyStore.h"

#include "data/record/DBNameConfig.h"
#include "data/save/SaveFormat.h"
#include "data/save/SaveParams.h"
#include "engine/core/Log.h"
#include "engine/storage/Database.h"
#include "framework/ZaveDedi.h"

namespace game {
namespace {

using engine::Database;
using engine::Failure;
using engine::Result;
using engine::Transaction;

constexpr std::string_view legacyFolder = "K4DBFILEV1";
constexpr std::string_view heirTable = "ConvertedToV2";   // names the user who took the data over

// The heir is written first, so that after a crash the same user resumes and no other user starts.
Result<bool> Claim(Database& legacy, const std::string& user) {
    const auto heir = legacy.Get(heirTable, 0);
    if (!heir) return Failure{heir.Error()};
    // Any other user gets false here, which the caller passes on as nothing to import.
    if (*heir) return **heir == user;
    Transaction note(legacy);
    if (auto put = note.Put(heirTable, 0, user); !put) return Failure{put.Error()};
    if (auto noted = note.CommitNow(); !noted) return Failure{noted.Error()};
    return true;
}

Result<> CopyTable(const Database& legacy, std::string_view table, Transaction& copy) {
    const auto keys = legacy.Keys(table);
    if (!keys) return Failure{keys.Error()};
    for (const int32_t key : *keys) {
        const auto text = legacy.Get(table, key);
        if (!text) return Failure{text.Error()};
        // Rows keep their numbers. ToRow encodes the text with the data key, since rows of the new
        // store are read back through FromRow with that key.
        if (auto put = copy.Put(table, key, ToRow(**text, SaveParams::Ins().DataKey)); !put) return put;
    }
    return {};
}

}   // namespace

Result<bool> ConvertV1ToV2(Database& own) {
    const SaveParams& params = SaveParams::Ins();
    if (auto checked = Database::MoveAsideIfDamaged(params.DataFolder, legacyFolder); !checked) return checked;
    if (!Database::Exists(params.DataFolder, legacyFolder)) return false;
    const auto legacy = Database::Open(params.DataFolder, legacyFolder);
    if (!legacy) return Failure{legacy.Error()};
    const Result<bool> isOurs = Claim(**legacy, ZaveDedi::UID());
    if (!isOurs || !*isOurs) return isOurs;

    Transaction copy(own);
    for (const std::string_view table : DBNameConfig::GetAllDBNameList())
        if (auto copied = CopyTable(**legacy, table, copy); !copied) return Failure{copied.Error()};
    if (auto written = copy.CommitNow(); !written) return Failure{written.Error()};
    engine::Log(engine::LogLevel::Log, "ConvertV1ToV2 success");
    return true;
}

}   // namespace game
