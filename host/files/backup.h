#pragma once

#include <optional>
#include <string>

// What a save replaces, if the user wants to keep it: "plan.bak" beside "plan.dwg". An earlier one stays
// until the save has succeeded.
class Backup {
 public:
  explicit Backup(const std::wstring& file);
  // Tells the user when that isn't possible.
  void keep() const;

 private:
  const std::wstring file_;
  std::optional<std::string> contents_;
};
