#pragma once

#include <sys/types.h>

#include <filesystem>
#include <string>
#include <vector>

// The game server as a program of its own, which can be killed and started again.
class ServerProcess {
public:
    static constexpr const char* DataKey = "0123456789abcdef0123456789abcdef";
    static constexpr const char* AppKey = "app_key_one";

    explicit ServerProcess(std::filesystem::path folder, std::vector<std::string> options = {});
    ~ServerProcess();
    ServerProcess(const ServerProcess&) = delete;
    ServerProcess& operator=(const ServerProcess&) = delete;

    std::string Address() const { return "http://127.0.0.1:" + _port; }

    void Kill();
    void Start();   // at the same address as before

private:
    std::filesystem::path _folder;
    std::vector<std::string> _options;
    std::string _port = "0";
    pid_t _id = 0;
};
