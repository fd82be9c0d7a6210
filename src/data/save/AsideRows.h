#pragma once

#include <string>
#include <string_view>

namespace engine {
class Transaction;
}

namespace game {

// The rows of one table of the player's data that could not be read. They are kept in tables next to it, because they
// may be sound: the game may have been started with another key. All changes go into the given transaction.
class AsideRows {
public:
    AsideRows(engine::Transaction& changes, std::string_view table) : _changes(changes), _table(table) {}

    // Empties the table, which then awaits the server's copy. A row is unreadable when it can't be deciphered or is no
    // JSON, and unfit when its JSON doesn't match the block's type.
    enum class Reason { Unreadable, Unfit };
    void SetAside(Reason reason);
    bool AwaitsServer() const;

    // Puts the newest unreadable row that can be read now back into the table. Returns false when there is none.
    bool Restore();

    // The server's copy is about to replace the table. The table's contents are kept as a fallback until the copy has
    // been read.
    void YieldToServer();
    // The server has no usable copy: the table is kept as it is, and the rows stay set aside.
    void StopAwaiting();

    // Whether the table holds a copy from the server that has not been read yet.
    bool HasFallback() const;
    void DropFallback();
    // Sets the server's copy aside as unfit and puts the fallback, which may be empty, back into the table.
    void FallBack();

private:
    std::string Named(std::string_view prefix) const { return std::string(prefix) + _table; }

    engine::Transaction& _changes;
    std::string _table;
};

}   // namespace game
