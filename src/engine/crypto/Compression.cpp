#include "engine/crypto/Compression.h"

#include <zlib.h>

#include <cstdint>

namespace engine {
namespace {

constexpr int gzipWindow = 15 + 16;   // the largest window, with the header of a gzip file
constexpr size_t headAndTail = 18;
constexpr size_t highestRatio = 1032;   // the highest that the format allows

z_stream StreamFrom(std::string_view bytes, std::string& result) {
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(result.data());
    stream.avail_out = uInt(result.size());
    return stream;
}

// The size is stored in the last four bytes, little-endian.
size_t SizeUnpacked(std::string_view packed) {
    size_t size = 0;
    for (size_t i = 1; i <= 4; ++i) size = size << 8 | uint8_t(packed[packed.size() - i]);
    return size;
}

}   // namespace

std::string Gzip(std::string_view bytes) {
    std::string packed(compressBound(uLong(bytes.size())) + headAndTail, '\0');
    z_stream stream = StreamFrom(bytes, packed);
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipWindow, 8, Z_DEFAULT_STRATEGY);
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::optional<std::string> Gunzip(std::string_view packed, size_t limit) {
    if (packed.size() < headAndTail) return std::nullopt;
    const size_t size = SizeUnpacked(packed);
    if (size > limit || size / highestRatio > packed.size()) return std::nullopt;

    std::string bytes(size, '\0');
    z_stream stream = StreamFrom(packed, bytes);
    inflateInit2(&stream, gzipWindow);
    const bool isWhole = inflate(&stream, Z_FINISH) == Z_STREAM_END && stream.avail_in == 0 && stream.avail_out == 0;
    inflateEnd(&stream);
    if (!isWhole) return std::nullopt;
    return bytes;
}

}   // namespace engine
