#pragma once

#include <cstdint>
#include <string>

#include "platform/spreadsheets/list_numbers.h"
#include "platform/spreadsheets/sheet_builder.h"

// How a text file with a line for each row was written when it was read last, for who reads it again.
struct ListForm {
  wchar_t separator = 0;      // 0 when it has yet to be found
  std::string codePage = {};  // when the file had neither a mark nor UTF-8; empty for the session's own
  std::int64_t contents = 0;  // stand for the file's: in another file, the separator may be another one too
  ListNumbers numbers = {};
  bool hasWrongLetters = false;  // nobody has found its code page yet
};

// Reads only as much of the file as the wanted rows need. What can't be read is an exception that says why.
Workbook readList(const std::wstring& file, const WorkbookPart& wanted, ListForm& form);

// Changes these cells, by their rows and columns, and leaves each other one byte for byte. An exception when
// that can't be done, or when the file's encoding lacks a letter.
void changeList(const std::wstring& file, const std::map<std::pair<int, int>, std::wstring>& changes,
                ListForm& form);

// Writes a new file as the session's user has lists: where commas are for decimals, they aren't between
// cells.
void writeNewList(const std::wstring& file, const std::vector<std::vector<std::wstring>>& rows);
