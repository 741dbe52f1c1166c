#pragma once

#include "platform/machine/files.h"

// A sheet set with a subset, views and properties of the user's own. Its drawings lie beside it.
constexpr std::string_view kHouseSheets = R"({
  "Id": "house", "Name": "House", "ProjectName": "new house", "Custom": {"Client": "Miller", "Site": "Hill"},
  "ViewCategories": [{"Id": "details", "Name": "Details"}],
  "Sheets": [
    {"Id": "plans", "Name": "Plans", "Sheets": [
      {"Id": "a1", "Number": "A-01", "Title": "Ground floor", "RevisionDate": "2026-02-01",
       "Drawing": "ground.dwg", "Layout": "Layout1", "Custom": {"Rev. No": "7", "Checked": "KM"},
       "Views": [{"Id": "stairs", "Number": "1", "Title": "Stairs", "Category": "Details"},
                 {"Id": "door", "Title": "Door"},
                 {"Id": "lost", "Title": "Lost", "Category": "Nowhere"}]},
      {"Id": "a2", "Number": "A-02", "Title": "Upper floor", "Drawing": "upper.dwg", "Layout": "Layout1"}]},
    {"Id": "list", "Title": "List of doors", "Drawing": "ground.dwg", "Layout": "Doors"}]})";

constexpr const wchar_t* kHousePath = L"C:\\house\\House.dst";

inline void writeHouseSheets(Files& files, std::string_view contents = kHouseSheets) {
  files.makeFolder(L"C:\\house");
  files.replace(kHousePath, contents);
}
