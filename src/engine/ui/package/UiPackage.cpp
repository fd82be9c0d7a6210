#include "engine/ui/package/UiPackage.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/draw/picture/PictureLayer.h"
#include "engine/ui/package/PackageReader.h"
#include "engine/ui/package/UiTemplate.h"

#include <algorithm>
#include <filesystem>
#include <set>

namespace engine {
namespace {

struct Loaded {
    std::shared_ptr<const PackageContent> Content;
    int Count = 0;
};

PictureBook PackagedPictures() {
    PictureBook pictures;
    const std::filesystem::path folder = Assets::Folder() / "Pictures";
    if (std::filesystem::exists(folder)) pictures.ReadFolder(folder.string());
    return pictures;
}

struct Packages {
    OrderedMap<std::string, Loaded> ByName;
    PictureBook Pictures = PackagedPictures();
    OrderedMap<std::string, PicturePtr> Glyphs;
    std::set<std::string, std::less<>> Missing;   // already reported
};

PerRun<Packages> packages;

PicturePtr GlyphPicture(std::string_view glyph) {
    if (const PicturePtr* known = packages->Glyphs.Find(glyph)) return *known;
    constexpr float size = 100;
    PictureLayer layer;
    layer.Form = PictureLayer::Kind::Glyph;
    layer.Letters = glyph;
    return packages->Glyphs.Set(glyph, std::make_shared<Picture>(std::string(glyph), Picture::Kind::Plain, size, size,
                                                                 std::vector{layer}, false));
}

std::string LocationOf(std::string_view package) {
    return fmt::format("UIPackages/{0}/{0}{1}", package, UiPackage::Suffix);
}

}   // namespace

bool UiPackage::Load(const std::string& name) {
    if (Loaded* known = packages->ByName.Find(name)) return ++known->Count;
    const Asset<TextAsset> text = Assets::Load<TextAsset>(LocationOf(name));
    if (text)
        Add(name, text->Bytes, name + std::string(Suffix));
    else
        Log(LogLevel::Error, "there is no UI package \"", name, "\"");
    return bool(text);
}

Task<bool> UiPackage::LoadAsync(std::string name) {
    Asset<TextAsset> text;   // keeps the file in memory for Load
    if (!IsLoaded(name)) text = Assets::LoadAsync<TextAsset>(LocationOf(name));
    co_await text;
    co_return Load(name);
}

bool UiPackage::Exists(std::string_view name) {
    const Loaded* known = packages->ByName.Find(name);
    return known ? known->Content != nullptr : Assets::Exists<TextAsset>(LocationOf(name));
}

void UiPackage::Add(const std::string& name, std::string_view text, const std::string& file) {
    Loaded& package = packages->ByName[name];
    if (package.Count++ == 0) package.Content = ReadPackage(name, text, file);
}

void UiPackage::Remove(std::string_view name) {
    Loaded* package = packages.Existing() ? packages->ByName.Find(name) : nullptr;
    if (!package || --package->Count > 0) return;
    const auto content = std::move(package->Content);
    packages->ByName.Remove(name);
    for (const std::string& used : content->Used) Remove(used);
}

void UiPackage::RemoveAll() { packages->ByName.clear(); }

const PackageContent* UiPackage::FindContent(std::string_view package) {
    const Loaded* loaded = packages->ByName.Find(package);
    return loaded ? loaded->Content.get() : nullptr;
}

bool UiPackage::IsLoaded(std::string_view name) { return FindContent(name) != nullptr; }

std::vector<std::string> UiPackage::Items(std::string_view package) {
    const PackageContent* content = FindContent(package);
    return content ? content->Items : std::vector<std::string>();
}

void UiPackage::SetPictures(PictureBook pictures) { packages->Pictures = std::move(pictures); }
const PictureBook& UiPackage::Pictures() { return packages->Pictures; }

UiPtr<UiComponent> UiPackage::Make(std::string_view package, std::string_view item) {
    const PackageContent* content = FindContent(package);
    const auto* made = content ? content->Components.Find(item) : nullptr;
    if (made) return UiTemplate::Make(*made);
    Log(LogLevel::Error, "there is no component \"", item, "\" in the package \"", package, "\"",
        content ? "" : ", which isn't loaded");
    return nullptr;
}

UiPtr<UiComponent> UiPackage::Make(std::string_view address) {
    if (address.starts_with("ui://")) address.remove_prefix(5);
    const size_t slash = std::min(address.find('/'), address.size());
    return Make(address.substr(0, slash), address.substr(std::min(slash + 1, address.size())));
}

UiPackage::Found UiPackage::FindItem(std::string_view address) {
    if (address.starts_with("ui://")) address.remove_prefix(5);
    const size_t slash = address.find('/');
    const std::string_view item = address.substr(slash + 1);   // the whole address without a slash
    if (slash != std::string_view::npos) {
        if (const PackageContent* content = FindContent(address.substr(0, slash))) {
            if (PicturePtr picture = content->Pictures.Find(item)) return {std::move(picture), {}};
            if (const auto* made = content->Components.Find(item))
                return {nullptr, [made = *made] { return UiTemplate::Make(made); }};
        }
    }
    if (PicturePtr picture = packages->Pictures.Find(item)) return {std::move(picture), {}};
    if (!item.empty() && static_cast<unsigned char>(item.front()) >= 0x80) return {GlyphPicture(item), {}};
    if (packages->Missing.insert(std::string(address)).second)
        Log(LogLevel::Error, "there is nothing to show at \"", address, "\"");
    return {};
}

}   // namespace engine
