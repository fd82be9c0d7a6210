#pragma once

#include <string>
#include <vector>

// What a test heard, in order.
inline std::vector<std::string>& Notes() {
    static std::vector<std::string> notes;
    return notes;
}
inline void Note(std::string note) { Notes().push_back(std::move(note)); }

// Gives them and begins again: "Shown Closed".
inline std::string TakeNotes() {
    std::string all;
    for (const std::string& note : Notes()) all += (all.empty() ? "" : " ") + note;
    Notes().clear();
    return all;
}
