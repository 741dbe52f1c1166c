#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "sheetset/tools.h"

class SMComponent {
 public:
  using Texts = std::map<std::wstring, std::wstring, std::less<>>;

  SMComponent(SMTools::ComponentType ownType, const SMDatabase& ownDatabase,
              const SMComponent* above = nullptr)
      : type(ownType), database(ownDatabase), parent(above) {}

  const SMTools::ComponentType type;
  const SMDatabase& database;
  const SMComponent* const parent;
  std::wstring id;
  Texts properties;  // those that every component of its type has, when they aren't empty
  Texts custom;      // those that the user has added
  // Subsets and sheets; of a sheet its views.
  std::vector<std::unique_ptr<SMComponent>> parts;
  std::vector<std::unique_ptr<SMComponent>> categories;  // of views

  // None for a property that it doesn't have.
  std::optional<std::wstring> property(std::wstring_view name) const;
  std::wstring text(std::wstring_view name) const { return property(name).value_or(L""); }
  const SMComponent* nearest(SMTools::ComponentType wanted) const;  // itself or one above it
  std::wstring drawing() const;                                     // of a sheet, with its folder
};

// Everything below it that fits, in the order of the file.
template <typename Fits>
void collect(const SMComponent& from, std::vector<SMComponent*>& found, const Fits& fits) {
  for (const auto* list : {&from.categories, &from.parts})
    for (const auto& part : *list) {
      if (fits(*part)) found.push_back(part.get());
      collect(*part, found, fits);
    }
}

class SMDatabase {
 public:
  explicit SMDatabase(const std::wstring& path) : file(path) {}
  SMDatabase(const SMDatabase&) = delete;
  SMDatabase& operator=(const SMDatabase&) = delete;

  const std::wstring file;
  SMComponent sheetSet{SMTools::kSheetSet, *this};

  std::vector<SMComponent*> sheetsOf(std::wstring_view drawing) const;
  // The one that a layout is; for the model that of a drawing with no other. Null when there is none.
  SMComponent* findSheet(std::wstring_view drawing, std::wstring_view layout) const;
};

struct SheetSetError {
  std::wstring reason;  // for the user
};

// A sheet-set file is a JSON text, in which names of drawings start at the file's own folder:
//
//   {"Id": "house", "Name": "House", "ProjectNumber": "12", "Custom": {"Client": "Miller"},
//    "ViewCategories": [{"Id": "details", "Name": "Details"}],
//    "Sheets": [{"Id": "plans", "Name": "Plans", "Sheets": [
//      {"Id": "a1", "Number": "A-01", "Title": "Ground floor", "Drawing": "ground.dwg", "Layout": "Layout1",
//       "Views": [{"Id": "v1", "Number": "1", "Title": "Stairs", "Category": "Details"}]}]}]}
//
// A member of "Sheets" that has "Sheets" itself is a subset. Throws a SheetSetError.
std::unique_ptr<SMDatabase> readSheetSet(const std::wstring& path);
