#pragma once

#include <string>

// Reports uncaught exceptions. On a desktop the reports go to crashes.jsonl in the shared folder.
namespace game::CSSDK {

void Init();
void SetUserId(const std::string& uid);   // sent with every later report

}   // namespace game::CSSDK
