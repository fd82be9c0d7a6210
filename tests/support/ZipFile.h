/*
 * Writes a zip from entries in memory, and fails the running test if an entry or the archive can't
 * be written.
 */
#pragma once

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <zip.h>

#include <filesystem>
#include <string>
#include <vector>

struct ZipEntry {
    std::string name;
    std::string content = "new";
    mode_t type = S_IFREG;
};

inline void WriteZip(const std::filesystem::path& file, const std::vector<ZipEntry>& entries) {
    zip_t* archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const ZipEntry& entry : entries) {
        /* The 0 leaves the buffer with the entry. It is read only at zip_close, so the entries
           must live until then. */
        zip_source_t* source = zip_source_buffer(archive, entry.content.data(), entry.content.size(), 0);
        const auto index = zip_file_add(archive, entry.name.c_str(), source, ZIP_FL_ENC_UTF_8);
        ASSERT_GE(index, 0) << zip_strerror(archive);
        zip_set_file_compression(archive, zip_uint64_t(index), ZIP_CM_DEFLATE, 1);
        /* The upper 16 bits hold the Unix mode. */
        zip_file_set_external_attributes(archive, zip_uint64_t(index), 0, ZIP_OPSYS_UNIX, entry.type << 16);
    }
    ASSERT_EQ(zip_close(archive), 0) << zip_strerror(archive);
}
