#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "kxdb/cell_range.h"
#include "platform/spreadsheets/list_file.h"

// Cells by their rows and columns, which count from 0.
using SheetTexts = std::map<std::pair<int, int>, std::wstring>;

inline std::wstring textAt(const SheetTexts& texts, const std::pair<int, int>& place) {
  const auto found = texts.find(place);
  return found == texts.end() ? std::wstring() : found->second;
}

struct LinkedSheet {
  std::wstring name = {};
  SheetTexts texts;
  std::map<std::pair<int, int>, double> numbers;  // that stand behind some of the texts; no dates
  std::set<std::pair<int, int>> withoutResults;   // formulas that nobody has worked out yet
  ListNumbers writing;                            // of a text file, whose numbers are what its texts say
  int columns = 1;                                // of the file, with empty ones between separators
};

// A kind of file that can feed the cells of tables. A file that can't be had, or has no such sheet, is an
// exception that says why.
class LinkedFileKind {
 public:
  virtual ~LinkedFileKind() = default;

  virtual bool includes(std::wstring_view file) const = 0;
  // Some cells of a sheet; of the first one for an empty name. The form is what the link knows of a text
  // file.
  virtual LinkedSheet read(const std::wstring& file, const std::wstring& sheet, const KxCellRange& range,
                           ListForm& form) const = 0;

  virtual bool canBeWritten() const { return false; }
  // Changes these cells and nothing else.
  virtual void write(const std::wstring&, const SheetTexts&, ListForm&) const {}
};

// All kinds that the host knows.
struct LinkedFileKinds {
  LinkedFileKinds();

  const LinkedFileKind* find(std::wstring_view file) const;

  std::vector<std::unique_ptr<LinkedFileKind>> kinds;
};
