#include "framework/tool/SerializationTool.h"

#include <stdexcept>

namespace game::SerializationTool {

using engine::Json;

std::string ToBytes(const Json& json) {
    std::string bytes;
    if (!json.is_null()) Json::to_cbor(json, bytes);
    return bytes;
}

Json FromBytes(std::string_view bytes) {
    if (bytes.empty()) return nullptr;
    try {
        return Json::from_cbor(bytes);
    } catch (const Json::exception& error) {
        throw std::invalid_argument(error.what());
    }
}

}   // namespace game::SerializationTool
