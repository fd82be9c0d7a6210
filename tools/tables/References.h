#pragma once

#include "tools/tables/TableFile.h"

#include <memory>

namespace tools {

using TableFiles = std::vector<std::unique_ptr<TableFile>>;

// Checks each line of content/tables/references.txt, where its form is explained, against the rows.
void CheckReferences(const std::string& file, std::string_view text, const TableFiles& tables,
                     std::vector<Fault>& faults);

}   // namespace tools
