#include "framework/table/TableManager.h"

#include "engine/core/Log.h"

#include <cassert>
#include <stdexcept>

namespace game {
namespace {

TableManager* living = nullptr;

}   // namespace

TableManager::TableManager(ReadBytes packaged, ReadBytes hotFix, CryptoUtility crypto)
    : _reader(packaged, std::move(hotFix), std::move(crypto)) {
    if (!packaged) throw std::logic_error("TableManager depends on ResourceManager");
    living = this;
}

TableManager::~TableManager() {
    if (living == this) living = nullptr;
}

TableManager& TableManager::Ins() {
    assert(living);
    return *living;
}

void TableManager::LogNotLoaded(std::string_view className) {
    engine::Log(engine::LogLevel::Error, "未加载名为:", className, "的表");
}

}   // namespace game
