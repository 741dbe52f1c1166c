#pragma once

#include <map>
#include <memory>
#include <vector>

#include "platform/spreadsheets/workbook.h"
#include "platform/spreadsheets/xml_stream.h"

// The formats of a ".xlsx" file's cells, which name them by their places.
class XlsxStyles final : public XmlStream {
 public:
  // Null for a number that the file doesn't explain.
  std::shared_ptr<const WorkbookFormat> at(int index) const;

 private:
  void begin(std::string_view name, const XmlAttributes& attributes) override;
  void end(std::string_view name) override;

  void beginFont(std::string_view name, const XmlAttributes& attributes);
  void addFormat(const XmlAttributes& attributes);

  std::string list_;  // in which the elements stand
  int depth_ = 0;
  std::map<int, std::wstring> numberFormats_;
  std::vector<WorkbookFormat> fonts_, fills_;
  std::vector<std::shared_ptr<WorkbookFormat>> formats_;
};
