#pragma once

#include "engine/core/Recycling.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

namespace detail {
template <class Key, class Item>
class PlaceTable;
}

// One entry of an OrderedMap: `for (auto& [key, value] : map)`.
template <class K, class V>
struct MapEntry {
    const K Key;
    V Value;

    bool operator==(const MapEntry&) const = default;
};

// A map that iterates in insertion order. Replacing a value keeps its slot; after a removal the next insertion
// takes the slot freed last. Entries keep their address until they are removed. Two maps are equal when they hold the
// same entries in the same order.
//
// String keys are looked up by string_view. Iterate over `Keys()`, a copy, if the loop adds or removes. The usual
// container operations keep their standard names: size, empty, clear, begin, end.
template <class K, class V>
class OrderedMap : public detail::PlaceTable<K, MapEntry<K, V>> {
    using Table = detail::PlaceTable<K, MapEntry<K, V>>;

public:
    using typename Table::KeyView;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<std::pair<K, V>> entries) {
        for (const auto& [key, value] : entries) Set(key, value);
    }

    // Returns false for a known key, whose value then stays as it is.
    bool Add(KeyView key, V value) { return Table::Insert(key, std::move(value)).second; }

    V& Set(KeyView key, V value) {
        if (V* known = Find(key)) return *known = std::move(value);
        return Table::Insert(key, std::move(value)).first->Value;
    }

    // Returns null if the key is unknown.
    V* Find(KeyView key) {
        auto* entry = Table::FindItem(key);
        return entry ? &entry->Value : nullptr;
    }
    const V* Find(KeyView key) const { return const_cast<OrderedMap*>(this)->Find(key); }

    // A copy of the value, or the fallback when the key is unknown.
    V Get(KeyView key, V fallback = V()) const {
        const V* value = Find(key);
        return value ? *value : std::move(fallback);
    }

    // Adds an empty value for an unknown key, as the maps of the standard library do.
    V& operator[](KeyView key) {
        if (V* known = Find(key)) return *known;
        return Table::Insert(key, V()).first->Value;
    }

    std::vector<K> Keys() const {
        std::vector<K> keys;
        keys.reserve(this->size());
        for (const auto& entry : *this) keys.push_back(entry.Key);
        return keys;
    }

    std::vector<V> Values() const {
        std::vector<V> values;
        values.reserve(this->size());
        for (const auto& entry : *this) values.push_back(entry.Value);
        return values;
    }
};

template <class K, class V>
std::vector<K> Keys(const OrderedMap<K, V>& map) {
    return map.Keys();
}

// A set with the order rules of OrderedMap.
template <class K>
class OrderedSet : public detail::PlaceTable<K, const K> {
    using Table = detail::PlaceTable<K, const K>;

public:
    using typename Table::KeyView;

    OrderedSet() = default;
    OrderedSet(std::initializer_list<K> keys) {
        for (const K& key : keys) Add(key);
    }

    // Returns false for a known key.
    bool Add(KeyView key) { return Table::Insert(key).second; }

    std::vector<K> Keys() const { return {this->begin(), this->end()}; }
};

namespace detail {

// Items in chunks that never move, found through a hash index whose chains run through the items.
template <class Key, class Item>
class PlaceTable {
    struct Node : Recycled {
        Node* Next;           // in the chain of its bucket, or in the list of free slots
        std::uint32_t Hash;   // 0 = free slot
        union {
            Item Content;
        };

        Node() {}
        ~Node() {}
    };

    struct Chunk {
        std::unique_ptr<Node[]> Nodes;
        std::uint32_t Used = 0;   // slots used at least once
    };

    template <class Shown>
    class Walk {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = std::remove_const_t<Shown>;
        using difference_type = std::ptrdiff_t;
        using pointer = Shown*;
        using reference = Shown&;

        Walk() = default;
        Walk(const Chunk* chunk, const Chunk* end) : _chunk(chunk), _end(end) { Settle(); }
        operator Walk<const Shown>() const requires(!std::is_const_v<Shown>) {
            Walk<const Shown> walk;
            walk._chunk = _chunk, walk._end = _end, walk._place = _place;
            return walk;
        }

        Shown& operator*() const { return _chunk->Nodes[_place].Content; }
        Shown* operator->() const { return &**this; }
        Walk& operator++() {
            ++_place;
            Settle();
            return *this;
        }
        Walk operator++(int) {
            Walk before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Walk& other) const { return _chunk == other._chunk && _place == other._place; }

    private:
        template <class>
        friend class Walk;

        // Advances to the next used slot, starting with this one.
        void Settle() {
            for (; _chunk != _end; ++_chunk, _place = 0) {
                for (; _place < _chunk->Used; ++_place) {
                    if (_chunk->Nodes[_place].Hash) return;
                }
            }
        }

        const Chunk* _chunk = nullptr;
        const Chunk* _end = nullptr;
        std::uint32_t _place = 0;
    };

public:
    // The parameter type of look-ups, so that string keys need no std::string.
    using KeyView = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view,
                                       std::conditional_t<std::is_scalar_v<Key>, Key, const Key&>>;
    using value_type = std::remove_const_t<Item>;
    using iterator = Walk<Item>;
    using const_iterator = Walk<const Item>;

    PlaceTable() = default;
    PlaceTable(const PlaceTable& other) { CopyFrom(other); }
    PlaceTable(PlaceTable&& other) noexcept { Swap(other); }
    PlaceTable& operator=(const PlaceTable& other) {
        if (this != &other) PlaceTable(other).Swap(*this);
        return *this;
    }
    PlaceTable& operator=(PlaceTable&& other) noexcept {
        PlaceTable(std::move(other)).Swap(*this);
        return *this;
    }
    ~PlaceTable() { DestroyItems(); }

    std::size_t size() const { return _size; }
    bool empty() const { return _size == 0; }
    iterator begin() { return {_chunks.data(), _chunks.data() + _chunks.size()}; }
    iterator end() { return {_chunks.data() + _chunks.size(), _chunks.data() + _chunks.size()}; }
    const_iterator begin() const { return {_chunks.data(), _chunks.data() + _chunks.size()}; }
    const_iterator end() const { return {_chunks.data() + _chunks.size(), _chunks.data() + _chunks.size()}; }

    void clear() { PlaceTable().Swap(*this); }

    bool Has(KeyView key) const { return FindItem(key) != nullptr; }

    // Returns false when the key is unknown.
    bool Remove(KeyView key) {
        if (!_size) return false;
        const std::uint32_t hash = HashOf(key);
        for (Node** link = &Bucket(hash); *link; link = &(*link)->Next) {
            Node* node = *link;
            if (node->Hash != hash || !(KeyOf(node->Content) == key)) continue;
            *link = node->Next;
            node->Hash = 0;
            node->Content.~Item();   // the slot is freed only afterwards: a destructor may insert
            node->Next = std::exchange(_free, node);
            --_size;
            return true;
        }
        return false;
    }

    bool operator==(const PlaceTable& other) const {
        if (_size != other._size) return false;
        for (auto mine = begin(), theirs = other.begin(); mine != end(); ++mine, ++theirs) {
            if (!(*mine == *theirs)) return false;
        }
        return true;
    }

protected:
    Item* FindItem(KeyView key) const {
        if (!_size) return nullptr;
        const std::uint32_t hash = HashOf(key);
        for (Node* node = Bucket(hash); node; node = node->Next) {
            if (node->Hash == hash && KeyOf(node->Content) == key) return &node->Content;
        }
        return nullptr;
    }

    // The item of the key and whether it is new.
    template <class... Rest>
    std::pair<Item*, bool> Insert(KeyView key, Rest&&... rest) {
        if (Item* known = FindItem(key)) return {known, false};
        if (_size >= _buckets.size()) Grow();
        Node* node = _free ? _free : &_chunks.back().Nodes[_chunks.back().Used];
        new (const_cast<value_type*>(&node->Content)) Item{Key(key), std::forward<Rest>(rest)...};
        if (_free) {
            _free = node->Next;
        } else {
            ++_chunks.back().Used;
        }
        node->Hash = HashOf(key);
        node->Next = std::exchange(Bucket(node->Hash), node);
        ++_size;
        return {&node->Content, true};
    }

private:
    template <class V>
    static const Key& KeyOf(const MapEntry<Key, V>& entry) {
        return entry.Key;
    }
    static const Key& KeyOf(const Key& key) { return key; }

    static std::uint32_t HashOf(KeyView key) {
        const std::uint64_t raw = std::hash<std::remove_cvref_t<KeyView>>()(key);
        return static_cast<std::uint32_t>(raw * 0x9E3779B97F4A7C15u >> 32) | 1u;   // never 0: that marks free slots
    }

    Node*& Bucket(std::uint32_t hash) { return _buckets[hash >> 1 & (_buckets.size() - 1)]; }
    Node* Bucket(std::uint32_t hash) const { return _buckets[hash >> 1 & (_buckets.size() - 1)]; }

    // There are always as many slots as buckets. Called when all are used.
    void Grow() {
        const std::uint32_t added = _buckets.empty() ? 4 : static_cast<std::uint32_t>(_buckets.size());
        _chunks.push_back({std::unique_ptr<Node[]>(new Node[added]), 0});
        _buckets.assign(_buckets.size() + added, nullptr);
        for (const Chunk& chunk : _chunks) {
            for (std::uint32_t i = 0; i < chunk.Used; ++i) {
                Node& node = chunk.Nodes[i];
                if (node.Hash) node.Next = std::exchange(Bucket(node.Hash), &node);
            }
        }
    }

    void CopyFrom(const PlaceTable& other) {
        for (const Item& item : other) {
            if constexpr (std::is_same_v<Item, const Key>) {
                Insert(item);
            } else {
                Insert(item.Key, item.Value);
            }
        }
    }

    void DestroyItems() {
        for (Item& item : *this) item.~Item();
    }

    void Swap(PlaceTable& other) noexcept {
        std::swap(_chunks, other._chunks);
        std::swap(_buckets, other._buckets);
        std::swap(_free, other._free);
        std::swap(_size, other._size);
    }

    RecycledVector<Chunk> _chunks;
    RecycledVector<Node*> _buckets;   // a power of two
    Node* _free = nullptr;            // the slot freed last
    std::size_t _size = 0;
};

}   // namespace detail
}   // namespace engine
