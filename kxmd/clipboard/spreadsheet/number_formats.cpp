/*
 * Gives the cells of an XML spreadsheet the texts that their number formats call for, by putting
 * one value after the other into a scratch cell of a hidden spreadsheet program and reading back
 * what it shows. Nothing is started when no style has a format. A program that doesn't start stops
 * the import with a message, while an automation error only leaves texts as they were.
 */
#include "clipboard/spreadsheet/number_formats.h"

#include "access/complain.h"
#include "access/local_message.h"
#include "clipboard/spreadsheet/spreadsheet_program.h"

using namespace sheet_members;

namespace {

// For the program 1899-12-31 is day 0, and 1900 has a 29th of February.
double programDate(double date) {
  constexpr double kFirstOfMarch1900 = 61;
  // 1900-01-01 is 2 when counted from 1899-12-30 and becomes 1. From 61 on, the 1st of March, both
  // counts agree.
  return date < kFirstOfMarch1900 ? date - 1 : date;
}

// A cell in which the program formats one value after the other.
class ScratchCell {
 public:
  explicit ScratchCell(const AutomationObject& sheet) : cell_(sheet.object(kUsedRange).object(kItem, 1, 1)) {
    // At this width few values are shown as # signs, which formatCells would have to discard.
    constexpr int kWidest = 255;
    cell_.putByName(L"ColumnWidth", kWidest);
  }

  KxString show(const XmlCell& cell, const KxString& code) const {
    // Also removes the format of the value before, which would otherwise apply to a cell without a
    // code.
    cell_.call(kClear);
    if (cell.type == XmlDataType::Number)
      cell_.put(kValue, cell.number);
    else if (cell.type == XmlDataType::DateTime)
      cell_.put(kValue, programDate(cell.date));
    else
      // Behind an apostrophe nothing is calculated or converted.
      cell_.put(kValue, KxString(L"'") + cell.text.view());
    if (!code.isEmpty()) cell_.put(kNumberFormat, code);
    return cell_.get(kText).text();
  }

 private:
  const AutomationObject cell_;
};

// An empty text isn't too narrow: a format such as ;;; hides the value, and the cell then becomes
// empty.
bool isTooNarrow(const KxString& text) {
  return !text.isEmpty() && text.view().find_first_not_of(L'#') == std::wstring_view::npos;
}

void formatCells(COleItemAgentExcel& agent, const ScratchCell& scratch) {
  for (std::vector<XmlCell>& row : agent.sheet.cells)
    for (XmlCell& cell : row) {
      const auto style = agent.findXmlStyle(cell.styleId);
      if (!style || style->numberFormat.isEmpty() || cell.type == XmlDataType::Boolean ||
          cell.type == XmlDataType::Other)
        continue;
      // Within the loop, so a format that the program refuses affects this cell alone.
      try {
        const bool isDate = cell.type == XmlDataType::DateTime;
        const KxString shown = scratch.show(cell, convertNumberFormat(agent, style->numberFormat, isDate));
        if (!isTooNarrow(shown)) cell.text = shown;
      } catch (const AutomationError&) {
        // The cell keeps its text.
      }
    }
}

}  // namespace

void formatCellTextsThroughApplication(COleItemAgentExcel& agent) {
  const bool areWanted = std::any_of(agent.styles.begin(), agent.styles.end(),
                                     [](const auto& entry) { return !entry.second.numberFormat.isEmpty(); });
  if (!areWanted) return;
  SpreadsheetProgram program(kFirstSpreadsheetProgram);
  if (!program) {
    complain(L"%s", messageText(43620, L"\nError launching Excel app!"));
    agent.importStopped = true;
    return;
  }
  try {
    program.hide();
    program.silence();
    program.allowClipboardFiles();
    formatCells(agent, ScratchCell(program.openSheet(L"")));
  } catch (const AutomationError&) {
    // All cells keep their texts.
  }
}

// Known names are replaced first, and formats of dates pass unchanged. In others each bracketed
// section is gathered apart and judged at its end: [Red][<0]0.00 becomes [<0]0.00. Brackets within
// quotes are ordinary text, and what follows a bracket that never closes is dropped.
KxString convertNumberFormat(const COleItemAgentExcel& agent, const KxString& format, bool isDate) {
  const auto named = agent.namedFormats.find(std::wstring(format.view()));
  if (named != agent.namedFormats.end()) return named->second;
  if (isDate) return format;
  std::wstring code;
  std::optional<std::wstring> section;  // in brackets, which may have to go
  bool isQuoted = false;
  for (const wchar_t c : format.view()) {
    if (c == L'"') isQuoted = !isQuoted;
    if (c == L'[' && !isQuoted && !section) section.emplace();
    (section ? *section : code) += c;
    if (c != L']' || isQuoted || !section) continue;
    // A condition counts, and so does a currency such as [$€-407]; a colour or a language doesn't.
    const bool isCurrency = section->size() > 3 && (*section)[1] == L'$' && (*section)[2] != L'-';
    if (isCurrency || section->find_first_of(L"<>=") != section->npos) code += *section;
    section.reset();
  }
  return code;
}
