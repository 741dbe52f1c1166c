#pragma once

#include <map>
#include <memory>
#include <string>

#include "platform/spreadsheets/workbook.h"
#include "platform/spreadsheets/xml_stream.h"

// What cells, rows and columns of an ".ods" file look like, by the names of their styles.
class OdsStyles {
 public:
  // Takes what lies within a list of styles.
  void begin(std::string_view name, const XmlAttributes& attributes);
  void end(std::string_view name);
  void addText(std::string_view text);

  // Numbers stand on the right when nothing else is said.
  std::shared_ptr<const WorkbookFormat> cell(std::string_view name, bool isNumber);
  // In points; 0 when the style doesn't say it.
  double size(std::string_view name) const;
  // The format of the style's dates and times; empty when it has none.
  std::wstring dateFormat(std::string_view name) const;

 private:
  struct Style {
    WorkbookFormat look;
    double size = 0;
    std::string dataStyle;
  };

  void beginLook(std::string_view name, const XmlAttributes& attributes);
  void beginDatePart(std::string_view name, const XmlAttributes& attributes);

  std::map<std::string, Style, std::less<>> styles_;
  std::map<std::string, std::wstring, std::less<>> dateFormats_;
  std::map<std::pair<std::string, bool>, std::shared_ptr<const WorkbookFormat>> made_;
  Style* style_ = nullptr;  // that is being read
  std::wstring* dateFormat_ = nullptr;
  bool isText_ = false;  // between the parts of a date
};
