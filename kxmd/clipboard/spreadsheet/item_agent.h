#pragma once

#include <map>
#include <memory>
#include <optional>

#include "access/used_automation.h"
#include "clipboard/spreadsheet/sheet_records.h"
#include "kxbase/array.h"

class KxDbDatabase;

// What one import of copied cells knows. Spreadsheet programs can be used while it lives.
class COleItemAgent {
 public:
  explicit COleItemAgent(KxDbDatabase& target) : database(target) {}
  COleItemAgent(const COleItemAgent&) = delete;
  COleItemAgent& operator=(const COleItemAgent&) = delete;
  virtual ~COleItemAgent() = default;

  // Font and resolution with which cells are measured.
  void readScreenMetrics();

  KxDbDatabase& database;
  std::unique_ptr<SheetData> sheetData;  // none until a program has read it
  KxString sourceOfCopy;                 // names the copied range
  LOGFONTW defaultFont;
  int pixelsPerInchX = 96;
  int pixelsPerInchY = 96;
  KxArray<MergeRange> mergeList;

 private:
  const AutomationUse use_;
};

// The same with what an XML spreadsheet says.
class COleItemAgentExcel : public COleItemAgent {
 public:
  using COleItemAgent::COleItemAgent;

  // The style of that name, else the one that all cells have.
  std::optional<XmlStyle> findXmlStyle(const KxString& id) const;

  std::map<std::wstring, XmlStyle> styles;
  XmlSheet sheet;
  const std::map<std::wstring, const wchar_t*> namedFormats{{L"Standard", L"#,##0.00"},
                                                            {L"Scientific", L"0.00E+00"},
                                                            {L"Percent", L"0.00%"},
                                                            {L"Fixed", L"0.00"},
                                                            {L"Short Date", L"yyyy/m/d"}};
  bool importStopped = false;  // the user was told why, and no other way is tried
};
