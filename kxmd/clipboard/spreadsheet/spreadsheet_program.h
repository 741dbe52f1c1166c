#pragma once

#include "clipboard/spreadsheet/automation_object.h"

// Members of a spreadsheet program's objects, by the numbers that they have for good.
namespace sheet_members {
constexpr DISPID kValue = 6;
constexpr DISPID kBold = 96, kColor = 99, kItalic = 101, kSize = 104, kStrikethrough = 105, kUnderline = 106,
                 kName = 110, kClear = 111, kCount = 118, kWidth = 122, kHeight = 123, kInterior = 129,
                 kOrientation = 134, kHorizontalAlignment = 136, kVerticalAlignment = 137, kText = 138,
                 kFont = 146, kItem = 170, kAdd = 181, kNumberFormat = 193, kCells = 238, kColumns = 241,
                 kRows = 258, kHidden = 268, kClose = 277, kQuit = 302, kDisplayAlerts = 343, kVersion = 392,
                 kUsedRange = 412, kWorksheets = 494, kVisible = 558, kWorkbooks = 572, kMergeArea = 1385;
}  // namespace sheet_members

constexpr const wchar_t* kFirstSpreadsheetProgram = L"Excel.Application";
constexpr const wchar_t* kWpsSpreadsheetProgram = L"KET.APPLICATION";

// A spreadsheet program that works unseen, and ends with this whatever happens.
class SpreadsheetProgram {
 public:
  explicit SpreadsheetProgram(const wchar_t* name) : application_(AutomationObject::start(name)) {}
  ~SpreadsheetProgram();
  SpreadsheetProgram(const SpreadsheetProgram&) = delete;
  SpreadsheetProgram& operator=(const SpreadsheetProgram&) = delete;

  explicit operator bool() const { return static_cast<bool>(application_); }

  // The first sheet of a new workbook, made from the file when there is one. Its macros never run. These
  // throw an AutomationError when they fail.
  AutomationObject openSheet(const KxString& path);
  void hide() const { application_.put(sheet_members::kVisible, false); }
  void silence() const { application_.put(sheet_members::kDisplayAlerts, false); }
  // Else newer ones may refuse what lies on the clipboard.
  void allowClipboardFiles() const;

 private:
  AutomationObject application_;
  AutomationObject workbook_;
};

KxString fetchApplicationVersion(const AutomationObject& application);
