/*
 * Turns the stream of an ".xls" file's records into one sheet. The first part of the stream gives
 * what the sheets share: how texts are stored, fonts and formats, shared texts, the calendar and
 * the place of each sheet. Then the stream moves to the first wanted sheet, whose cells name
 * formats and shared texts by their places in those lists, so the first part has to be read
 * before. The cells go into a builder, and a formula's place is kept until its result is known.
 */
#include "platform/spreadsheets/xls_file.h"

#include <cstring>
#include <stdexcept>

#include "platform/spreadsheets/number_text.h"
#include "platform/spreadsheets/xls_styles.h"
#include "platform/strings/code_page.h"
#include "strings/characters.h"
#include "strings/format.h"

namespace {

// Records of other types are passed over by both switches below.
enum RecordType {
  kFormula = 0x06,
  kEndOfPart = 0x0A,
  kCalendar = 0x22,
  kPassword = 0x2F,
  kFont = 0x31,
  kCodePage = 0x42,
  kColumns = 0x7D,
  kSheet = 0x85,
  kNumbers = 0xBD,
  kRichText = 0xD6,
  kFormat = 0xE0,
  kMerged = 0xE5,
  kSharedTexts = 0xFC,
  kSharedText = 0xFD,
  kNumber = 0x203,
  kText = 0x204,
  kTruthOrError = 0x205,
  kResultText = 0x207,
  kRow = 0x208,
  kShortNumber = 0x27E,
  kNumberFormat = 0x41E,
  kStart = 0x809
};

// Codes that aren't listed give #N/A too.
const wchar_t* errorText(int code) {
  switch (code) {
    case 0x00:
      return L"#NULL!";
    case 0x07:
      return L"#DIV/0!";
    case 0x0F:
      return L"#VALUE!";
    case 0x17:
      return L"#REF!";
    case 0x1D:
      return L"#NAME?";
    case 0x24:
      return L"#NUM!";
    default:
      return L"#N/A";
  }
}

// A whole number, or the upper half of another; either may count hundredths.
double shortNumber(std::uint32_t stored) {
  constexpr std::uint32_t kHundredths = 1, kWhole = 2;
  double number = 0;
  if (stored & kWhole) {
    // The cast comes before the shift to keep the sign. With both flags, 4939 is 1234 * 4 + 3: the
    // shift gives 1234, and the hundredths make it 12.34.
    number = static_cast<std::int32_t>(stored) >> 2;
  } else {
    // The two flags are cleared, and the other 30 bits become the top of a double whose lower half
    // is zero: 0x3FF00000 is 1, and 0x3FF00001 is 0.01.
    const std::uint64_t bits = std::uint64_t{stored & ~std::uint32_t{3}} << 32;
    std::memcpy(&number, &bits, sizeof number);
  }
  return stored & kHundredths ? number / 100 : number;
}

// What all sheets have in common.
struct XlsContents {
  struct Sheet {
    std::wstring name;
    std::size_t place;
  };

  XlsTexts texts;
  XlsStyles styles;
  std::vector<Sheet> sheets;
  std::vector<std::wstring> sharedTexts;
  bool countsFrom1904 = false;

  void read(XlsRecords& records) {
    XlsRecord record;
    while (records.next(record) && record.type != kEndOfPart) take(record);
  }

 private:
  void take(XlsRecord& record) {
    constexpr int kUnicode = 0x600;
    switch (record.type) {
      case kStart:
        // Texts and formats are laid out differently in the two cases, so this counts for the
        // records that come after it.
        texts.areUnicode = record.word() == kUnicode;
        break;
      case kPassword:
        throw std::runtime_error("the file is protected with a password");
      case kCodePage:
        texts.codePage = text::codePageNumbered(record.word());
        break;
      case kCalendar:
        countsFrom1904 = record.word() == 1;
        break;
      case kFont:
        styles.addFont(record, texts);
        break;
      case kNumberFormat:
        styles.addNumberFormat(record, texts);
        break;
      case kFormat:
        styles.addFormat(record, texts);
        break;
      case kSheet:
        addSheet(record);
        break;
      case kSharedTexts:
        readSharedTexts(record);
        break;
    }
  }

  void addSheet(XlsRecord& record) {
    // Counted from the start of the stream, which is what moveTo() expects later.
    const std::size_t place = record.twoWords();
    record.byte();
    // Sheets of other kinds, such as charts, stay out of the list and so can't be found by name.
    const bool hasCells = record.byte() == 0;
    const std::size_t letters = record.byte();
    if (hasCells) sheets.push_back({record.text(letters, texts), place});
  }

  void readSharedTexts(XlsRecord& record) {
    record.twoWords();
    // Each text has three bytes at least.
    const std::size_t count = std::min<std::size_t>(record.twoWords(), record.rest() / 3);
    // Cells name a text by its place in this list, so empty texts have to stay in it too.
    for (std::size_t i = 0; i < count; ++i) {
      const std::size_t letters = record.word();
      sharedTexts.push_back(record.text(letters, texts));
    }
  }
};

class XlsSheetReader {
 public:
  XlsSheetReader(const WorkbookPart& wanted, XlsContents& contents) : builder_(wanted), contents_(contents) {}

  WorkbookSheet read(XlsRecords& records) {
    XlsRecord record;
    // The sheet's own start makes the depth 1, a chart's start 2 and the chart's end 1 again; the
    // sheet's end makes it 0 and stops the loop. Without the count, a chart's end would cut the
    // sheet short.
    for (int depth = 0; records.next(record);) {
      // Charts on the sheet have records of their own.
      if (record.type == kStart) ++depth;
      if (record.type == kEndOfPart && --depth <= 0) break;
      if (depth == 1) take(record);
    }
    builder_.finishFormulas();
    // The sheet is moved out, so a reader serves for one sheet.
    return std::move(builder_.sheet);
  }

 private:
  struct Place {
    int row, column;
    std::size_t format;
  };
  // These six bytes open the record of a single cell. Reading them leaves the record at the cell's
  // value.
  static Place placeIn(XlsRecord& record) {
    const int row = record.word(), column = record.word();
    return {row, column, record.word()};
  }

  void take(XlsRecord& record) {
    switch (record.type) {
      case kNumber: {
        const Place place = placeIn(record);
        return put(place, record.real());
      }
      case kShortNumber: {
        const Place place = placeIn(record);
        return put(place, shortNumber(record.twoWords()));
      }
      case kNumbers:
        return putNumbers(record);
      case kSharedText: {
        const Place place = placeIn(record);
        const std::size_t text = record.twoWords();
        // A cell whose number is beyond the list is left out.
        if (text < contents_.sharedTexts.size()) put(place, contents_.sharedTexts[text]);
        return;
      }
      case kText:
      case kRichText: {
        const Place place = placeIn(record);
        const std::size_t letters = record.word();
        return put(place, record.text(letters, contents_.texts));
      }
      case kTruthOrError: {
        const Place place = placeIn(record);
        const int value = record.byte();
        // The value comes before the byte that says what it is: 1 and then 0 is TRUE, 7 and then 1
        // is #DIV/0!.
        return record.byte() == 0 ? put(place, value != 0) : put(place, std::wstring(errorText(value)));
      }
      case kFormula:
        return putFormula(record);
      case kResultText: {
        const std::size_t letters = record.word();
        // The record names no cell of its own; it belongs to the last formula, whose place is in
        // result_.
        return putResult(record.text(letters, contents_.texts));
      }
      default:
        takeLines(record);
    }
  }

  void takeLines(XlsRecord& record) {
    constexpr int kTwipsOfPoint = 20;
    if (record.type == kMerged) {
      for (int count = record.word(); count > 0; --count) {
        // The file gives both rows before both columns, while a range takes the first corner and
        // then the last.
        const int firstRow = record.word(), lastRow = record.word(), firstColumn = record.word();
        builder_.merge({firstRow, firstColumn, lastRow, record.word()});
      }
    } else if (record.type == kRow) {
      constexpr int kHidden = 0x20, kUsualHeight = 0x8000;
      const int row = record.word();
      record.twoWords();
      const int height = record.word();
      record.twoWords();
      if (record.word() & kHidden) builder_.hideRows(row, 1);
      // With the top bit set the row has the usual height, and none is stored. Otherwise 300 twips
      // give 15 points.
      if (!(height & kUsualHeight))
        builder_.setRowHeight(row, 1, static_cast<double>(height) / kTwipsOfPoint);
    } else if (record.type == kColumns) {
      constexpr double kPointsOfDigit = 5.25, kPartsOfDigit = 256;
      constexpr int kHidden = 1;
      const int first = record.word(), count = record.word() - first + 1;
      // Widths count 256ths of a digit: 2560 is ten digits, or 52.5 points.
      const double width = record.word() / kPartsOfDigit * kPointsOfDigit;
      record.word();
      if (record.word() & kHidden) builder_.hideColumns(first, count);
      builder_.setColumnWidth(first, count, width);
    }
  }

  void putNumbers(XlsRecord& record) {
    constexpr std::size_t kOne = 6;  // a format and a number
    const int row = record.word();
    // The record ends with its last column, a word that isn't needed: its two bytes are fewer than
    // kOne, which ends the loop.
    for (int column = record.word(); record.rest() >= kOne; ++column) {
      const std::size_t format = record.word();
      put({row, column, format}, shortNumber(record.twoWords()));
    }
  }

  void putFormula(XlsRecord& record) {
    // Kept in a member because a text result comes in a later record, after this call is over.
    result_ = placeIn(record);
    // The next eight bytes are either a double or a kind with its value. They are read as the
    // second first, and this copy still stands at their start for the first.
    const XlsRecord whole = record;
    const int kind = record.byte();
    record.byte();
    const int value = record.byte();
    record.byte();
    record.word();
    constexpr int kNoNumber = 0xFFFF;
    // The last two of the eight bytes decide: 0xFFFF there marks a result that isn't a number.
    if (record.word() != kNoNumber) {
      XlsRecord number = whole;
      return putResult(number.real());
    }
    enum { kTextFollows, kTruth, kError };
    // For kTextFollows nothing is put here, as kResultText brings the text. A kind beyond these
    // three gives an empty text.
    if (kind == kTruth)
      putResult(value != 0);
    else if (kind == kError)
      putResult(std::wstring(errorText(value)));
    else if (kind != kTextFollows)
      builder_.putResult(result_.row, result_.column, {L"", contents_.styles.at(result_.format)}, false);
  }

  template <typename Value>
  void putResult(const Value& value) {
    builder_.putResult(result_.row, result_.column, cellOf(result_, value), true);
  }
  template <typename Value>
  void put(const Place& place, const Value& value) {
    builder_.put(place.row, place.column, cellOf(place, value));
  }

  template <typename Value>
  WorkbookCell cellOf(const Place& place, const Value& value) {
    // A format that the file doesn't explain is null, and look() then falls back to the usual one.
    WorkbookCell cell{value, contents_.styles.at(place.format)};
    double* number = std::get_if<double>(&cell.value);
    // Needs the format set above. Texts, truths and errors have no double in them and stay as they
    // are.
    if (number && contents_.countsFrom1904) *number = countedFrom1904(*number, cell.look().numberFormat);
    return cell;
  }

  SheetBuilder builder_;
  // Not const, since the styles keep each look that they make for a cell.
  XlsContents& contents_;
  Place result_{0, 0, 0};
};

}  // namespace

Workbook readXls(std::string_view bytes, const WorkbookPart& wanted) {
  XlsRecords records(bytes);
  XlsContents contents;
  contents.read(records);
  for (const XlsContents::Sheet& listed : contents.sheets) {
    // Reading stops at the first sheet that fits, so later ones with a fitting name don't count.
    if (!wanted.isSheet(listed.name)) continue;
    records.moveTo(listed.place);
    WorkbookSheet sheet = XlsSheetReader(wanted, contents).read(records);
    sheet.name = listed.name;
    return {{std::move(sheet)}, false};
  }
  throw MissingSheet();
}
