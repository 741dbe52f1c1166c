#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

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
  // The code of the style's number format; empty when it has none, unlike one that hides all numbers.
  std::wstring format(std::string_view name) const;
  // Whether that is a date that each reader sees as is usual where he lives.
  bool isRegional(std::string_view name) const;

 private:
  struct Style {
    WorkbookFormat look;
    double size = 0;
    std::string dataStyle;
  };

  // A number format, and others that some numbers have instead.
  struct Format {
    std::wstring code;
    std::vector<std::pair<std::wstring, std::string>> instead;  // conditions such as ">=0" and names
    bool isRegional = false;
    bool isElapsed = false;  // hours beyond a day
  };

  void beginLook(std::string_view name, const XmlAttributes& attributes);
  void beginFormatPart(std::string_view name, const XmlAttributes& attributes);
  void beginDatePart(std::string_view name, const XmlAttributes& attributes);
  const Format* findFormat(std::string_view style) const;

  std::map<std::string, Style, std::less<>> styles_;
  std::map<std::string, Format, std::less<>> formats_;
  std::map<std::pair<std::string, bool>, std::shared_ptr<const WorkbookFormat>> made_;
  Style* style_ = nullptr;  // that is being read
  Format* format_ = nullptr;
  bool isText_ = false;  // between the parts of a format
};
