#pragma once

#include <map>
#include <memory>
#include <vector>

#include "platform/spreadsheets/workbook.h"
#include "platform/spreadsheets/xls_records.h"

// The formats of an ".xls" file's cells, which name them by their places.
class XlsStyles {
 public:
  void addFont(XlsRecord& record, const XlsTexts& texts);
  void addNumberFormat(XlsRecord& record, const XlsTexts& texts);
  void addFormat(XlsRecord& record, const XlsTexts& texts);

  // Null for a place that the file doesn't explain.
  std::shared_ptr<const WorkbookFormat> at(std::size_t index);

 private:
  struct Format {
    std::size_t font;
    int numberFormat;
    WorkbookFormat look;
  };

  std::vector<WorkbookFormat> fonts_;
  std::map<int, std::wstring> numberFormats_;
  std::vector<Format> formats_;
  std::map<std::size_t, std::shared_ptr<const WorkbookFormat>> made_;
};
