/*
 * Parses JSON text into a tree and looks up values in it. The library's parser reports each token
 * to TreeBuilder, which keeps the open containers on one stack and the members of all open objects
 * on another, and moves each finished container into its parent. ParseJson turns a failure into a
 * line number and a message. The Child functions answer a missing value with a shared null, so
 * lookups can be chained.
 */
#include "engine/json/Json.h"

#include <algorithm>
#include <limits>

namespace engine {

namespace {
// 100 levels are accepted and the 101st is refused, both in Open and in FindTooDeep. The message
// in Open repeats the number.
constexpr std::size_t maxDepth = 100;

// Builds the tree itself, because the library's own builder searches the whole object for every key.
class TreeBuilder {
public:
    explicit TreeBuilder(Json& root) : _root(root) {}

    const std::string& Error() const { return _error; }
    std::size_t ErrorPosition() const { return _errorPosition; }

    // In all these callbacks true lets the parser go on and false stops it.
    bool null() { return Put(nullptr); }
    bool boolean(bool value) { return Put(value); }
    bool number_integer(Json::number_integer_t value) { return Put(value); }
    // The parser reports numbers without a minus sign as unsigned. They are stored as signed where
    // they fit, so 5 and -5 have the same type; only those from 9223372036854775808 up stay
    // unsigned.
    bool number_unsigned(Json::number_unsigned_t value) {
        constexpr auto max = static_cast<Json::number_unsigned_t>(std::numeric_limits<Json::number_integer_t>::max());
        return value > max ? Put(value) : Put(static_cast<Json::number_integer_t>(value));
    }
    bool number_float(Json::number_float_t value, const std::string&) { return Put(value); }
    bool string(std::string& value) { return Put(std::move(value)); }
    bool binary(Json::binary_t&) { return false; }
    bool start_object(std::size_t) { return Open(Json::value_t::object); }
    bool start_array(std::size_t) { return Open(Json::value_t::array); }
    bool end_array() { return Close(); }

    bool key(std::string& name) {
        // The null holds the place until the value arrives; Place then returns it.
        _members.emplace_back(std::move(name), nullptr);
        return true;
    }

    // An object gets its members at its end, in one allocation of the right size: growing would copy them all.
    bool end_object() {
        // In {"a":1,"b":{"c":2}} the inner object ends with a, b and c on the stack and a
        // FirstMember of 2, so it takes only c.
        auto& members = _open.back().Value.get_ref<Json::object_t&>();
        const auto first = _members.begin() + static_cast<std::ptrdiff_t>(_open.back().FirstMember);
        members.reserve(static_cast<std::size_t>(_members.end() - first));
        for (auto member = first; member != _members.end(); ++member) {
            // The vector's own emplace_back doesn't look for the key, so double keys get in here
            // and are sorted out below.
            members.Json::object_t::Container::emplace_back(std::move(member->first), std::move(member->second));
        }
        // Has to happen before Close, which writes the finished object into the last member: that
        // must be the parent's key again, b in the example.
        _members.erase(first, _members.end());
        KeepLastOfDoubleKeys(members);
        return Close();
    }

    bool parse_error(std::size_t position, const std::string&, const nlohmann::detail::exception& error) {
        // "[json.exception.parse_error.101] parse error at line 1, column 2: syntax error while …"
        const std::string_view message = error.what();
        // Cuts off the library's prefix up to the first ": "; a message without one is kept whole.
        const std::size_t start = message.find(": ");
        _error = message.substr(start == std::string_view::npos ? 0 : start + 2);
        _errorPosition = position;
        return false;
    }

private:
    struct Container {
        Json Value;
        std::size_t FirstMember;   // index into _members
    };

    template <class T>
    bool Put(T&& value) {
        Place() = std::forward<T>(value);
        return true;
    }

    // Finds where the next value belongs: the root, the member whose key came last, or a new array
    // element. The reference holds only until the stacks grow or shrink.
    Json& Place() {
        if (_open.empty()) return _root;
        if (_open.back().Value.is_object()) return _members.back().second;
        return _open.back().Value.get_ref<Json::array_t&>().emplace_back();
    }

    bool Open(Json::value_t type) {
        if (_open.size() == maxDepth) {
            _error = "nested deeper than 100";
            return false;
        }
        _open.push_back({Json(type), _members.size()});
        return true;
    }

    bool Close() {
        // The value is moved out and its container popped first, so that Put sees the parent as
        // the innermost one.
        Json value = std::move(_open.back().Value);
        _open.pop_back();
        return Put(std::move(value));
    }

    static void KeepLastOfDoubleKeys(Json::object_t& members) {
        // Up to 16 members are compared pair by pair, at most 120 comparisons. Larger objects
        // always get the index.
        if (members.size() <= 16 && !HasDoubleKey(members)) return;   // spares small objects the index
        // The names in it point into members, so members must stay untouched until the copies are
        // made.
        OrderedMap<std::string_view, Json*> last;
        for (auto& [name, value] : members) last.Set(name, &value);
        if (last.size() == members.size()) return;
        Json::object_t kept;
        kept.reserve(last.size());
        for (const auto& [name, value] : last) {
            kept.Json::object_t::Container::emplace_back(std::string(name), std::move(*value));
        }
        members = std::move(kept);
    }

    static bool HasDoubleKey(const Json::object_t& members) {
        for (auto member = members.begin(); member != members.end(); ++member) {
            const auto isSame = [&](const auto& earlier) { return earlier.first == member->first; };
            if (std::any_of(members.begin(), member, isSame)) return true;
        }
        return false;
    }

    Json& _root;
    std::vector<Container> _open;                         // the innermost last
    std::vector<std::pair<std::string, Json>> _members;   // of all open objects
    std::string _error;
    std::size_t _errorPosition = 0;
};

// Returns the index of the bracket that opens one level too many.
std::size_t FindTooDeep(std::string_view text) {
    std::size_t depth = 0;
    bool isInText = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char letter = text[i];
        if (isInText) {
            // Skips the escaped letter, so that \" doesn't end the string.
            if (letter == '\\') ++i;
            isInText = letter != '"';
        } else if (letter == '"') {
            isInText = true;
        } else if (letter == '{' || letter == '[') {
            if (depth++ == maxDepth) return i;
        } else if (letter == '}' || letter == ']') {
            // Can't fall below 0 before the bracket is found, because the parser has already
            // accepted everything up to there.
            --depth;
        }
    }
    return text.size();
}

int LineOf(std::string_view text, std::size_t position) {
    return 1 + static_cast<int>(std::count(text.begin(), text.begin() + std::min(position, text.size()), '\n'));
}
}   // namespace

std::optional<Json> ParseJson(std::string_view text, JsonError* error) {
    // The library would take it for the end of the text.
    if (const std::size_t nul = text.find('\0'); nul != text.npos) {
        if (error) *error = {LineOf(text, nul), "unexpected NUL byte"};
        return std::nullopt;
    }
    Json root;
    TreeBuilder builder(root);
    if (Json::sax_parse(text, &builder)) return root;
    if (error) {
        // Only parse_error sets a position. If it is still 0, Open refused a bracket, and the text
        // is searched again for it. Otherwise the position counts from 1, so 1 is taken off to get
        // an index.
        const std::size_t position = builder.ErrorPosition() ? builder.ErrorPosition() - 1 : FindTooDeep(text);
        *error = {LineOf(text, position), builder.Error()};
    }
    return std::nullopt;
}

// Searches the members one by one. The result refers into json and lives no longer than it does,
// except for the shared null.
const Json& Child(const Json& json, std::string_view key) {
    static const Json none;
    if (!json.is_object()) return none;
    const auto& members = json.get_ref<const Json::object_t&>();
    const auto found =
        std::ranges::find(members, key, [](const auto& member) -> const std::string& { return member.first; });
    return found == members.end() ? none : found->second;
}

const Json& Child(const Json& json, std::size_t place) {
    static const Json none;
    return json.is_array() && place < json.size() ? json[place] : none;
}

}   // namespace engine
