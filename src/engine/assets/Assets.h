#pragma once

#include "engine/core/task/Completion.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The source data of an asset.
struct AssetSource {
    std::string Location;         // as found, with its extension
    std::filesystem::path File;   // empty when built in
    std::string Bytes;
};

// The unchanged contents of a file or built-in text.
struct TextAsset {
    std::string Bytes;
};

namespace detail {
// One for each type; its address tells the types apart.
template <class T>
inline constexpr char assetType = 0;
}   // namespace detail

// A handle that keeps an asset loaded. Copies share their state: releasing one releases all. Destroying the last copy
// releases it too.
class AssetHandle {
public:
    AssetHandle() = default;

    // The asset exists, or is on its way, and the handle isn't released.
    bool IsValid() const;
    bool IsDone() const;                 // loaded or failed
    float Progress() const;              // 0 to 1
    std::string_view Location() const;   // as requested

    void Release();

    // Waits until it is done: co_await handle;
    auto operator co_await() const { return Done().operator co_await(); }

protected:
    std::shared_ptr<const void> Content() const;

private:
    friend class Assets;
    struct Claim;

    explicit AssetHandle(std::shared_ptr<Claim> claim) : _claim(std::move(claim)) {}
    const Completion<>& Done() const;

    std::shared_ptr<Claim> _claim;
};

// The same with the asset itself, which is null until it is loaded or if it is missing.
template <class T>
class Asset : public AssetHandle {
public:
    Asset() = default;

    const T* Get() const { return static_cast<const T*>(Content().get()); }
    const T* operator->() const { return Get(); }
    const T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }

    // For keeping the asset longer than the handle.
    std::shared_ptr<const T> Share() const { return std::static_pointer_cast<const T>(Content()); }

private:
    friend class Assets;
    explicit Asset(AssetHandle handle) : AssetHandle(std::move(handle)) {}
};

// Loads the game's packaged content. A location is a path below the content folder, with or without its extension, such
// as "Sound/GetCoins"; it is case-sensitive. Each asset is in memory once, however often it is loaded.
//
//     const Asset<TextAsset> text = Assets::Load<TextAsset>("Guide/First");
//     if (text) Read(text->Bytes);
class Assets {
public:
    // Registers how a kind of asset is made. `make` runs on the main thread; if it throws, the error is logged and the
    // handle is invalid.
    template <class T>
    static void AddKind(std::vector<std::string> extensions,
                        std::function<std::shared_ptr<const T>(const AssetSource&)> make) {
        AddKind(&detail::assetType<T>, std::move(extensions), std::move(make));
    }

    // For kinds without files of their own, such as single pictures: `find` returns null for an unknown name.
    template <class T>
    static void AddNames(std::function<std::shared_ptr<const T>(std::string_view)> find) {
        AddNames(&detail::assetType<T>, std::move(find));
    }

    // A missing location, or one that holds another kind, returns an invalid handle and is logged once.
    template <class T>
    static Asset<T> Load(std::string_view location) {
        return Asset<T>(Load(&detail::assetType<T>, location, true));
    }
    // Done in the deliveries of a later frame.
    template <class T>
    static Asset<T> LoadAsync(std::string_view location) {
        return Asset<T>(Load(&detail::assetType<T>, location, false));
    }
    // Returns all assets of one kind in a folder, sorted by name.
    template <class T>
    static std::vector<Asset<T>> LoadAll(std::string_view folder) {
        std::vector<Asset<T>> assets;
        for (const std::string& location : Find(&detail::assetType<T>, folder)) assets.push_back(Load<T>(location));
        return assets;
    }

    template <class T>
    static bool Exists(std::string_view location) {
        return Exists(&detail::assetType<T>, location);
    }

    // Frees the assets that are no longer referenced. Each scene switch calls it.
    static void UnloadUnused();
    // Frees all assets; all handles become invalid.
    static void UnloadAll();

    // Sets the folder of the packaged content. The program calls it before anything is loaded.
    static void SetFolder(std::filesystem::path folder);
    static const std::filesystem::path& Folder();

    // Maps addresses that begin with `prefix` to locations that begin with `folder`, unless the address is a location
    // itself. The longest prefix wins. The endings ".prefab" and ".spriteatlas" are always ignored.
    static void AddPrefix(std::string prefix, std::string folder);

    // Content that is part of the program itself. It is found before a file of the same location.
    static void AddBuiltIn(std::string location, std::string bytes);

private:
    using Type = const char*;
    using MakeFunction = std::function<std::shared_ptr<const void>(const AssetSource&)>;
    using FindFunction = std::function<std::shared_ptr<const void>(std::string_view)>;

    static void AddKind(Type type, std::vector<std::string> extensions, MakeFunction make);
    static void AddNames(Type type, FindFunction find);
    static AssetHandle Load(Type type, std::string_view location, bool now);
    static std::vector<std::string> Find(Type type, std::string_view folder);
    static bool Exists(Type type, std::string_view location);
};

}   // namespace engine
