#pragma once

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace server {

// A simulated server failure, for testing how the game copes with it.
struct Fault {
    enum class Kind {
        Late,      // handles the request and answers after LateMs
        Silent,    // handles the request and never answers
        CutOff,    // handles the request and breaks off within the answer
        Instead,   // does nothing and answers Status and Body
    };
    Kind What = Kind::Late;
    std::string Path = "";   // prefix of the paths that fail
    int Times = 0;           // how many requests fail; 0: all
    int Every = 1;           // 3: only every third request
    int LateMs = 0;
    int Status = 500;
    std::string Body = "";
};

// The active faults, and how many requests have come in. Thread-safe.
class FaultList {
public:
    void Add(Fault fault);
    void Clear();

    // Returns the fault to apply to this request, if any.
    std::optional<Fault> Next(const std::string& path);
    int Asked(const std::string& path) const;

    // Returns early if the list is cleared.
    void Wait(std::chrono::milliseconds time);

private:
    struct Entry {
        Fault fault;
        int matched = 0, applied = 0;
    };
    mutable std::mutex _mutex;
    std::condition_variable _changed;
    std::vector<Entry> _list;
    std::map<std::string, int> _asked;
    int _cleared = 0;
};

}   // namespace server
