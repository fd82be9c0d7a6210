// The rules of docs/architecture.md about who may include whom.
#include "support/Sources.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

namespace {

// Returns the name of the folder directly below `parent` that holds the file, or an empty string.
std::string FolderOf(const std::string& path, const std::string& parent) {
    // The search starts behind the parent, so "src/battle/core/A.h" below "src/battle/" gives
    // "core". A file directly in the parent has no further slash and gives the empty string.
    const size_t slash = path.find('/', parent.size());
    return path.starts_with(parent) && slash != std::string::npos ? path.substr(parent.size(), slash - parent.size())
                                                                  : "";
}

struct Include {
    std::string Place, From, To;
};

// All includes that lead from one folder below `parent` to another.
std::vector<Include> IncludesBetween(const std::string& parent) {
    constexpr std::string_view directive = "#include \"";
    std::vector<Include> found;
    for (const SourceFile& file : SourceFiles({parent})) {
        for (size_t at = 0; (at = file.Text.find(directive, at)) != std::string::npos;) {
            at += directive.size();
            const std::string from = FolderOf(file.Path, parent);
            // Quoted includes are taken as relative to src/, so "engine/core/Log.h" becomes
            // "src/engine/core/Log.h". A bare file name yields no folder and is skipped below.
            const std::string to = FolderOf("src/" + file.Text.substr(at, file.Text.find('"', at) - at), parent);
            if (!from.empty() && !to.empty() && from != to) found.push_back({file.PlaceOf(at), from, to});
        }
    }
    return found;
}

// A folder may include only those listed before it: in the first list of the test below, "data"
// may use "tables" but not "net". A folder missing from the list fails on either side, because
// find then returns the end, so a new folder needs a place in the list.
void ExpectOrder(const std::string& parent, const std::vector<std::string>& lowestFirst) {
    for (const Include& include : IncludesBetween(parent)) {
        const auto from = std::ranges::find(lowestFirst, include.From);
        EXPECT_TRUE(from != lowestFirst.end() && std::ranges::find(lowestFirst, include.To) < from)
            << include.Place << ": " << include.From << " may not include " << include.To;
    }
}

void ExpectNoCircle(const std::string& parent) {
    const std::vector<Include> includes = IncludesBetween(parent);
    std::map<std::string, std::set<std::string>> reaches;
    for (const Include& include : includes) reaches[include.From].insert(include.To);
    // Extends direct includes to indirect ones. The folder passed through must stay the outer loop
    // for one pass to be enough. With A to B, B to C and C to A, each of the three ends up
    // reaching all three.
    for (const auto& [via, further] : reaches)
        for (auto& [from, reached] : reaches)
            if (from != via && reached.contains(via)) reached.insert(further.begin(), further.end());
    // An include lies on a circle when its target leads back to its source, so each include along
    // the circle is reported with its own place.
    for (const Include& include : includes)
        EXPECT_FALSE(reaches[include.To].contains(include.From))
            << include.Place << ": " << include.From << " and " << include.To << " include each other";
}

}   // namespace

TEST(Floors, NoFileIncludesAHigherFloor) {
    ExpectOrder("src/",
                {"engine", "tables", "framework", "data", "net", "ui_common", "battle", "features", "server", "app"});
    // Files directly in src/battle/ belong to none of these folders and are left out of this
    // check.
    ExpectOrder("src/battle/", {"core", "effect", "entity", "skill", "bullet", "board", "flow", "view"});
}

TEST(Floors, SharedWindowsDontIncludeEachOtherInCircles) { ExpectNoCircle("src/ui_common/"); }
