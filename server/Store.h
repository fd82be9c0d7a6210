#pragma once

#include "engine/core/Callback.h"
#include "engine/json/Json.h"
#include "engine/storage/TableFile.h"

#include <condition_variable>
#include <exception>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace server {

// The server's data: strings by name, such as "save/player7/Season_DB".
//
// Each request is one step. Steps run one after another, see everything that earlier ones changed, and are on the disk
// when Run returns; one that throws has changed nothing. Several programs may use the same folder at once.
class Store {
public:
    class Texts {
    public:
        std::optional<std::string> Get(const std::string& name) const;
        void Set(const std::string& name, std::string text);
        void Remove(const std::string& name);

        // The same as JSON. A missing entry reads as an empty value.
        template <class T>
        T Read(const std::string& name) const {
            const std::optional<std::string> text = Get(name);
            return text ? engine::FromJsonText<T>(*text).value_or(T()) : T();
        }
        template <class T>
        void Write(const std::string& name, const T& value) {
            Set(name, engine::ToJsonText(value));
        }

    private:
        friend class Store;
        Texts(const engine::TableFile& file, const engine::Changes& earlier) : _file(file), _earlier(earlier) {}

        const engine::TableFile& _file;
        const engine::Changes& _earlier;
        std::map<std::string, std::optional<std::string>> _changed;
    };
    using Step = engine::Callback<void(Texts&)>;

    // Creates the folder if it is missing, and starts empty if its file is damaged. A process can't open a folder
    // twice.
    explicit Store(std::filesystem::path folder);

    // Thread-safe. Throws what the step throws, and if the data can't be written.
    void Run(const Step& step);

private:
    struct Job {
        const Step* step;
        std::exception_ptr error;
        bool isDone = false;
    };

    void RunWaiting(std::unique_lock<std::mutex>& lock);
    void RunTogether(const std::vector<Job*>& jobs);

    std::filesystem::path _folder;
    std::unique_ptr<engine::TableFile> _file;
    std::mutex _mutex;
    std::condition_variable _changed;
    std::vector<Job*> _waiting;
    bool _isRunning = false;
};

}   // namespace server
