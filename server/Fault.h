#pragma once

#include <string>

namespace server {

// How the server misbehaves, for those who want to see the game cope with it.
struct Fault {
    enum class Kind {
        Late,      // does what is asked and answers after LateMs
        Silent,    // does what is asked and never answers
        CutOff,    // does what is asked and breaks off within the answer
        Instead,   // does nothing and answers Status and Body
    };
    Kind What = Kind::Late;
    std::string Path = "";   // of the requests it befalls: all that begin so
    int Times = 0;           // so many of them; 0: all
    int Every = 1;           // 3: each third one
    int LateMs = 0;
    int Status = 500;
    std::string Body = "";
};

}   // namespace server
