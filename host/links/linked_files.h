#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Rows of texts, which can differ in length.
using SheetTexts = std::vector<std::vector<std::wstring>>;

// A kind of file that can feed the cells of tables. A file that can't be had, or has no such sheet, is an
// exception that says why.
class LinkedFileKind {
 public:
  virtual ~LinkedFileKind() = default;

  virtual bool includes(std::wstring_view file) const = 0;
  // An empty name means the first sheet.
  virtual SheetTexts read(const std::wstring& file, const std::wstring& sheet) const = 0;

  virtual bool canBeWritten() const { return false; }
  virtual void write(const std::wstring&, const std::wstring&, const SheetTexts&) const {}
};

// All kinds that the host knows.
struct LinkedFileKinds {
  LinkedFileKinds();

  const LinkedFileKind* find(std::wstring_view file) const;

  std::vector<std::unique_ptr<LinkedFileKind>> kinds;
};
