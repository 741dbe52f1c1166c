#pragma once

#include <string>

// The lines that a person has typed, for the line editor. Sessions that run at the same time share the file:
// each adds a line as it is typed.
class History {
 public:
  // Takes what earlier sessions have left there.
  void use(const std::string& file);
  void add(const std::wstring& line);

 private:
  std::string file_;
};
