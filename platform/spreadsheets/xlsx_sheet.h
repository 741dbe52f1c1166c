#pragma once

#include <map>
#include <vector>

#include "platform/spreadsheets/sheet_builder.h"
#include "platform/spreadsheets/xlsx_styles.h"

// The places of cells that show a text of the file's common list, by its place there.
using SharedTexts = std::map<int, std::vector<std::pair<int, int>>>;

// The cells of a ".xlsx" file's sheet.
class XlsxSheet final : public XmlStream {
 public:
  struct Settings {
    bool countsFrom1904 = false;
    bool isCalculatedLater = false;  // by whoever opens the file
  };

  XlsxSheet(const WorkbookPart& wanted, const XlsxStyles& styles, const Settings& settings)
      : builder(wanted), styles_(styles), settings_(settings) {}

  SheetBuilder builder;
  SharedTexts sharedTexts;

 private:
  void begin(std::string_view name, const XmlAttributes& attributes) override;
  void end(std::string_view name) override;
  void addText(std::string_view text) override;

  void beginRow(const XmlAttributes& attributes);
  void beginCell(const XmlAttributes& attributes);
  void addColumns(const XmlAttributes& attributes);
  void putCell();

  const XlsxStyles& styles_;
  const Settings settings_;

  int row_ = -1, column_ = -1, style_ = 0;
  std::string type_, text_;
  bool isInCell_ = false, isFormula_ = false, isCollecting_ = false, isReading_ = false;
};

// Fills in the texts of the common list.
class XlsxTexts final : public XmlStream {
 public:
  XlsxTexts(const SharedTexts& wanted, SheetBuilder& builder)
      : next_(wanted.begin()), last_(wanted.end()), builder_(builder) {}

  bool hasAll() const { return next_ == last_; }

 private:
  void begin(std::string_view name, const XmlAttributes& attributes) override;
  void end(std::string_view name) override;
  void addText(std::string_view text) override;

  SharedTexts::const_iterator next_;
  const SharedTexts::const_iterator last_;
  SheetBuilder& builder_;
  int index_ = -1;
  std::string text_;
  bool isCollecting_ = false, isReading_ = false;
};
