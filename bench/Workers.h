#pragma once

#include "engine/json/Json.h"
#include "engine/text/Parse.h"
#include "support/Duel.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <map>
#include <thread>

// What the benches that play many duels share.
namespace bench {

// The command line: [battles] [--cores N] [--seed FIRST] [--only NAME] [--log FILE]
struct DuelOptions {
    DuelOptions(int count, char** arguments, int battles) : Battles(battles) {
        for (int i = 1; i < count; ++i) {
            const std::string word = arguments[i];
            const bool isOption = word.starts_with("--") && i + 1 < count;
            const std::string value = isOption ? arguments[++i] : word;
            const int number = engine::ParseInt(value).value_or(0);
            int* field = !isOption ? &Battles : word == "--cores" ? &Cores : word == "--seed" ? &FirstSeed : nullptr;
            if (word == "--only" || word == "--log") {
                (word == "--only" ? Only : LogFile) = value;
            } else if (field && number > 0) {
                *field = number;
            } else {
                std::printf("usage: %s [battles] [--cores N] [--seed FIRST] [--only NAME] [--log FILE]\n", *arguments);
                std::exit(2);
            }
        }
    }

    int Battles;
    int Cores = int(std::max(std::thread::hardware_concurrency(), 1u));
    int FirstSeed = 1;
    std::string Only;      // plays only the lines whose name contains this
    std::string LogFile;   // gets the result of each duel as a line of JSON
};

// Plays each duel in a process of its own, so that a crash costs only that one. Call it before any thread is started.
inline std::vector<DuelResult> PlayAll(const std::vector<Duel>& duels, const DuelOptions& options) {
    struct Worker {
        size_t Index;
        std::FILE* Output;
    };
    std::map<pid_t, Worker> workers;
    std::vector<DuelResult> results(duels.size());

    const auto start = [&](size_t index) {
        std::FILE* output = std::tmpfile();
        const pid_t child = output ? fork() : -1;
        if (child < 0) throw std::runtime_error("can't start a process");
        if (child > 0) return void(workers[child] = {index, output});
        if (!std::freopen("/dev/null", "w", stderr)) _exit(1);   // the result holds the errors
        std::fputs(engine::ToJsonText(Play(duels[index])).c_str(), output);
        std::fflush(output);
        _exit(0);
    };
    const auto collect = [&] {
        int status = 0;
        const auto [index, output] = workers.extract(wait(&status)).mapped();
        std::string text;
        std::rewind(output);
        for (int letter = 0; (letter = std::fgetc(output)) != EOF;) text += char(letter);
        std::fclose(output);
        DuelResult& result = results[index] = engine::FromJsonText<DuelResult>(text).value_or(DuelResult());
        result.Seed = int(duels[index].Setup.Seed);
        if (status != 0) result.Errors.push_back("the process ended with status " + std::to_string(status));
    };

    for (size_t index = 0; index < duels.size(); ++index) {
        if (int(workers.size()) == options.Cores) collect();
        start(index);
    }
    while (!workers.empty()) collect();
    if (!options.LogFile.empty()) {
        std::ofstream log(options.LogFile);
        for (const DuelResult& result : results) log << engine::ToJsonText(result) << '\n';
    }
    return results;
}

// Lists the duels that logged an error or never ended, and returns their number.
inline int CountBroken(const std::vector<DuelResult>& results) {
    int broken = 0;
    for (const DuelResult& result : results) {
        if (result.HasEnded && result.Errors.empty()) continue;
        ++broken;
        std::printf("     seed %d: %s\n", result.Seed,
                    result.Errors.empty() ? "never ended" : result.Errors[0].c_str());
    }
    return broken;
}

}   // namespace bench
