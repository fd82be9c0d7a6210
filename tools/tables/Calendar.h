#pragma once

#include "tools/tables/ColumnList.h"

#include <map>

namespace tools {

// Generates the rows of seasons and activities from the .calendar files. content/tables/README.md has their format.
class Calendars {
public:
    // `file` is the name that messages show.
    void Add(const std::string& table, std::string file, std::string text);

    // Returns the text of a table with the rows of its calendar appended, if it has one.
    std::string Extend(const std::string& table, const std::string& tableFile, std::string text,
                       std::vector<Fault>& faults);

    // Moves faults in generated rows to the calendar line that generated them, and drops the repeats. Also reports
    // calendars that no table has asked for.
    void PlaceFaults(std::vector<Fault>& faults) const;

private:
    struct Period {
        std::string Start;   // yyyyMMddHHmm
        int Days;
    };
    struct Calendar {
        std::string File;
        std::string Text;
        std::string TableFile;
        int TableLines = 0;             // before the first generated row
        std::vector<int> SourceLines;   // for each generated row
    };

    static std::vector<Period> ReadEvery(const std::string& line);
    std::vector<Period> ReadLike(const std::string& line) const;

    std::map<std::string, Calendar> _calendars;
};

}   // namespace tools
