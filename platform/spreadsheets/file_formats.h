#pragma once

#include <orcus/spreadsheet/styles.hpp>

#include "platform/spreadsheets/workbook.h"

// How cells name their number formats: by their places, or by numbers that the formats have themselves.
enum class NumberFormats { ByPlace, ByNumber };

// The formats of a workbook's file, each made once.
class FileFormats {
 public:
  FileFormats(const orcus::spreadsheet::styles& styles, NumberFormats numbers)
      : styles_(styles), numbers_(numbers) {}

  std::shared_ptr<const WorkbookFormat> at(std::size_t index) {
    auto& made = made_[index];
    if (!made) made = make(index);
    return made;
  }

 private:
  std::shared_ptr<const WorkbookFormat> make(std::size_t index) const;
  std::wstring numberFormat(std::size_t named) const;

  const orcus::spreadsheet::styles& styles_;
  const NumberFormats numbers_;
  std::map<std::size_t, std::shared_ptr<const WorkbookFormat>> made_;
};
