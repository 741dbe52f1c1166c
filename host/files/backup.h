#pragma once

#include <optional>
#include <string>

// "plan.bak" beside "plan.dwg", unless somebody works in that file. All others keep their whole name in
// front, as in "plan.dxf.bak".
std::wstring backupOf(const std::wstring& file);

// What a save replaces, if the user wants to keep it. An earlier one stays
// until the save has succeeded.
class Backup {
 public:
  explicit Backup(const std::wstring& file);
  // Answers whether that was possible, or wasn't wanted.
  bool keep() const;

 private:
  const std::wstring file_;
  std::optional<std::string> contents_;
};
