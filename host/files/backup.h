#pragma once

#include <optional>
#include <string>

// "plan.bak" beside "plan.dwg", and "plan.dxf.bak" beside any other; "plan (2).bak" where somebody works in
// that file, or it is another drawing's.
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
