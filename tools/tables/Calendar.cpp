/*
 * Turns the schedules of calendars into table rows, and leads faults in those rows back to the
 * calendar lines they came from. Add has to store all calendars first, since a "like" schedule
 * reads the periods of another table. Extend then repeats the row patterns under each schedule
 * once per period, and notes the source line of every row it appends. PlaceFaults comes last, when
 * the tables have been checked, and uses these notes to translate line numbers.
 */
#include "tools/tables/Calendar.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <set>
#include <sstream>

namespace tools {
namespace {

using Time = std::chrono::sys_time<std::chrono::minutes>;

// 24855 days are 2,147,472,000 seconds, just below the limit of 2,147,483,647. One more day would
// exceed it.
constexpr int MaxDays = 24855;   // the game computes a length in seconds with 32 bits

// Thrown by helpers that know neither the file nor the line. Extend catches it and adds both, so
// code that can throw it has to run inside the try block there.
struct LineError {
    std::string Text;
};

std::vector<std::string> Split(const std::string& text, char separator) {
    std::vector<std::string> pieces;
    // The added separator keeps an empty last piece, which getline would drop: "a," gives "a" and
    // "". Empty text gives one empty piece.
    std::istringstream stream(text + separator);
    for (std::string piece; std::getline(stream, piece, separator);) pieces.push_back(piece);
    return pieces;
}

// The whole text must be a number from 0 up to the limit of int. "12a", "-5", empty text and
// larger numbers are all refused.
int ReadNumber(std::string_view text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
    if (error != std::errc() || end != text.end() || number < 0)
        throw LineError{fmt::format("expected a number, found \"{}\"", text)};
    return number;
}

int ReadDays(std::string_view text) {
    const int days = ReadNumber(text);
    if (days < 1 || days > MaxDays) throw LineError{fmt::format("a period lasts 1 to {} days", MaxDays)};
    return days;
}

// The length is tested first, so that the fixed positions below exist. A day that its month does
// not have is refused by date.ok(), and an hour of 24 by the test after it.
Time ReadTime(std::string_view text) {
    const LineError error{fmt::format("expected a time as yyyyMMddHHmm, found \"{}\"", text)};
    if (text.size() != 12) throw error;
    const auto twoDigits = [&](size_t position) { return ReadNumber(text.substr(position, 2)); };
    const auto date = std::chrono::year(ReadNumber(text.substr(0, 4))) / twoDigits(4) / twoDigits(6);
    if (!date.ok() || twoDigits(8) > 23 || twoDigits(10) > 59) throw error;
    return std::chrono::sys_days(date) + std::chrono::hours(twoDigits(8)) + std::chrono::minutes(twoDigits(10));
}

// The reverse of ReadTime. The minutes are counted from midnight: 570 gives 0930.
std::string FormatTime(Time time) {
    const auto day = std::chrono::floor<std::chrono::days>(time);
    const std::chrono::year_month_day date(day);
    const auto minutes = (time - day).count();
    return fmt::format("{:04}{:02}{:02}{:02}{:02}", int(date.year()), unsigned(date.month()), unsigned(date.day()),
                       minutes / 60, minutes % 60);
}

// In period 4, {n+100} gives 104, and {a,b,c} gives a again because (4 - 1) % 3 is 0. The sum uses
// 64 bits so that a large offset cannot overflow.
std::string FieldValue(const std::string& field, int number, const std::string& start, int days) {
    if (field == "start") return start;
    if (field == "days") return std::to_string(days);
    if (field == "n") return std::to_string(number);
    if (field.starts_with("n+")) return std::to_string(number + int64_t{ReadNumber(field.substr(2))});
    const std::vector<std::string> turns = Split(field, ',');
    if (turns.size() < 2) throw LineError{fmt::format("unknown field {{{}}}", field)};
    return turns[size_t(number - 1) % turns.size()];
}

std::string FillRow(std::string row, int number, const std::string& start, int days) {
    // The search goes on from where the field stood, not one further, so an empty value does not
    // hide a field that follows directly.
    for (size_t open = row.find('{'); open != std::string::npos; open = row.find('{', open)) {
        const size_t close = row.find('}', open);
        if (close == std::string::npos) throw LineError{"a { is never closed"};
        row.replace(open, close - open + 1, FieldValue(row.substr(open + 1, close - open - 1), number, start, days));
    }
    return row;
}

// The space belongs to the test: a row that starts with "everything" is not taken for a schedule.
bool IsSchedule(const std::string& line) { return line.starts_with("every ") || line.starts_with("like "); }
bool IsComment(const std::string& line) { return line.empty() || line[0] == '#'; }

}   // namespace

// A second call for the same table replaces the file and text of the first.
void Calendars::Add(const std::string& table, std::string file, std::string text) {
    Calendar& calendar = _calendars[table];
    calendar.File = std::move(file);
    calendar.Text = std::move(text);
}

// Returns the text unchanged if the table has no calendar. Otherwise the new rows go to the end,
// so the lines written by hand keep their numbers.
std::string Calendars::Extend(const std::string& table, const std::string& tableFile, std::string text,
                              std::vector<Fault>& faults) {
    const auto found = _calendars.find(table);
    if (found == _calendars.end()) return text;
    Calendar& calendar = found->second;
    // Without this line break the first new row would be glued to the last old one, and the count
    // of lines below would be one short.
    if (!text.ends_with('\n')) text += '\n';
    calendar.TableFile = tableFile;
    calendar.TableLines = int(std::ranges::count(text, '\n'));

    const std::vector<std::string> lines = Split(calendar.Text, '\n');
    // Declared outside the try block, so that the handler knows which line was being read.
    size_t current = 0;
    try {
        // Each pass takes one block, from the schedule at first up to the next schedule at end.
        // Other lines in front of the first schedule are an error unless they are comments or
        // empty.
        for (size_t first = 0, end = 0; first < lines.size(); first = end) {
            current = first;
            end = first + 1;
            if (IsComment(lines[first])) continue;
            if (!IsSchedule(lines[first])) throw LineError{"expected a schedule: \"every ...\" or \"like ...\""};
            while (end < lines.size() && !IsSchedule(lines[end])) ++end;
            int number = 0;
            // IsSchedule has let only "every " and "like " through, so the first letter tells them
            // apart. The numbers start again at 1 for each block.
            for (const Period& period : lines[first][0] == 'e' ? ReadEvery(lines[first]) : ReadLike(lines[first])) {
                ++number;
                for (current = first + 1; current < end; ++current) {
                    if (IsComment(lines[current])) continue;
                    text += FillRow(lines[current], number, period.Start, period.Days) + '\n';
                    // One entry for each appended row, in the same order, as PlaceFaults finds
                    // them by position.
                    calendar.SourceLines.push_back(int(current) + 1);
                }
            }
        }
    } catch (const LineError& error) {
        // The first error ends this calendar, but the rows made so far stay in the text and are
        // still checked.
        faults.push_back({calendar.File, int(current) + 1, 1, error.Text});
    }
    return text;
}

void Calendars::PlaceFaults(std::vector<Fault>& faults) const {
    for (const auto& [table, calendar] : _calendars) {
        // The table file is set by Extend, so an empty one means that no table asked for this
        // calendar.
        if (calendar.TableFile.empty()) faults.push_back({calendar.File, 1, 1, "there is no table " + table});
        for (Fault& fault : faults) {
            if (fault.File != calendar.TableFile || fault.Line <= calendar.TableLines) continue;
            fault = {calendar.File, calendar.SourceLines.at(size_t(fault.Line - calendar.TableLines - 1)), 1,
                     fault.Text};
        }
    }
    // One bad pattern is repeated in every period and gives the same message each time. The first
    // is kept, and the order of the rest does not change.
    std::set<std::string> seen;
    std::erase_if(faults, [&](const Fault& fault) { return !seen.insert(fault.Message()).second; });
}

std::vector<Calendars::Period> Calendars::ReadEvery(const std::string& line) {
    const std::vector<std::string> words = Split(line, ' ');
    // The short form has 7 words and the one with "then N days" has 10. Words are split at single
    // spaces, so a double space counts as an extra, empty word.
    const bool hasLast = words.size() == 10 && words[7] == "then" && words[9] == "days";
    if ((words.size() != 7 && !hasLast) || words[2] != "days" || words[3] != "from" || words[5] != "until")
        throw LineError{"expected \"every N days from TIME until TIME\", and perhaps \"then N days\""};
    const int days = ReadDays(words[1]);
    Time start = ReadTime(words[4]);
    const Time until = ReadTime(words[6]);
    if (until <= start) throw LineError{"the schedule ends before it begins"};
    std::vector<Period> periods;
    // A period begins as long as its start is before the end, so the last may run beyond it: 7
    // days within a span of 10 start on day 0 and day 7. After the loop, start is day 14, where
    // the closing period follows without a gap.
    for (; start < until; start += std::chrono::days(days)) periods.push_back({FormatTime(start), days});
    if (hasLast) periods.push_back({FormatTime(start), ReadDays(words[8])});
    return periods;
}

// Takes only the "every" lines of the other calendar. A "like" there is not followed, so two
// calendars cannot send each other in circles. The periods of several lines are joined and
// numbered through by Extend.
std::vector<Calendars::Period> Calendars::ReadLike(const std::string& line) const {
    const std::string table = line.substr(line.find(' ') + 1);
    std::vector<Period> periods;
    if (const auto found = _calendars.find(table); found != _calendars.end())
        for (const std::string& other : Split(found->second.Text, '\n'))
            if (other.starts_with("every ")) std::ranges::copy(ReadEvery(other), std::back_inserter(periods));
    if (periods.empty()) throw LineError{fmt::format("{} has no schedule of its own", table)};
    return periods;
}

}   // namespace tools
