/*
 * Runs the server program as a child process and learns its address from the first line it prints.
 * The port is kept, so a Start after a Kill asks for the same one.
 */
#include "support/ServerProcess.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <stdexcept>

namespace {

// The pointers lead into the texts, which must stay alive and unchanged until execve. It needs the
// null at the end.
std::vector<char*> Pointers(std::vector<std::string>& texts) {
    std::vector<char*> pointers;
    for (std::string& text : texts) pointers.push_back(text.data());
    pointers.push_back(nullptr);
    return pointers;
}

}   // namespace

ServerProcess::ServerProcess(std::filesystem::path folder, std::vector<std::string> options)
    : _folder(std::move(folder)), _options(std::move(options)) {
    Start();
}

ServerProcess::~ServerProcess() { Kill(); }

void ServerProcess::Kill() {
    // Without this, an id of 0 would send the signal to the test's own process group.
    if (_id == 0) return;
    kill(_id, SIGKILL);
    // Waits until the process is really gone, so that Start can have its port again.
    waitpid(_id, nullptr, 0);
    _id = 0;
}

void ServerProcess::Start() {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "r7_server";
    std::vector<std::string> words{program, _folder, "--port", _port};
    words.insert(words.end(), _options.begin(), _options.end());
    // The first one of a name counts.
    std::vector<std::string> variables;
    for (const char* environment : {"_QA=", "_RELEASE="}) {
        variables.push_back(std::string("R7_DATA_KEY") + environment + DataKey);
        variables.push_back(std::string("R7_APP_KEY") + environment + AppKey);
    }
    for (char** variable = environ; *variable; ++variable) variables.emplace_back(*variable);
    const std::vector<char*> arguments = Pointers(words), environment = Pointers(variables);

    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) throw std::runtime_error("no pipe to the server");
    _id = fork();
    if (_id == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);   // a test that crashes takes it along
        dup2(ends[1], STDOUT_FILENO);
        execve(arguments[0], arguments.data(), environment.data());
        _exit(127);
    }
    // If the parent kept this end open, the read below would never end for a child that exits
    // without a line.
    close(ends[1]);
    std::string address;
    for (char c = 0; read(ends[0], &c, 1) == 1 && c != '\n';) address += c;
    close(ends[0]);
    if (address.empty()) throw std::runtime_error("the server did not start");
    _port = address.substr(address.rfind(':') + 1);
}
