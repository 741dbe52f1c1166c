/*
 * Plays a spreadsheet program that is driven through IDispatch. A caller gets a class id from
 * CLSIDFromProgID, creates an Application with it and works its way down through Workbooks, Add,
 * Worksheets and Item to cells, fonts and fills. The objects on that way hold a shared Session or
 * OpenWorkbook, so what one of them changes is seen by the others. Counts of sessions, workbooks,
 * macros and formulas go to the settings of the current machine. Rows, columns and sheets count
 * from 1 for callers and from 0 inside.
 */
#include "platform/spreadsheets/programs.h"

#include <cwchar>
#include <stdexcept>

#include "platform/ole/class_objects.h"
#include "platform/spreadsheets/number_text.h"
#include "platform/spreadsheets/program_object.h"
#include "platform/spreadsheets/workbook_file.h"

// The object model that such programs offer to others.

namespace {

constexpr int kGet = INVOKE_PROPERTYGET, kPut = INVOKE_PROPERTYPUT, kCall = INVOKE_FUNC;
// Success without a result. A member that fails returns std::nullopt instead, which Invoke turns
// into E_FAIL.
constexpr ProgramValue kNothing{};

SpreadsheetPrograms& programs() { return Machine::current().settings.spreadsheets; }

// One that runs, with its settings. It ends when it is told to.
struct Session {
  // There is no destructor that counts down: a session whose objects are all released without a
  // call of quit still counts as running.
  Session() { ++programs().running; }
  Session(const Session&) = delete;
  Session& operator=(const Session&) = delete;

  void quit() {
    // The exchange lets only the first call count down, so quitting twice doesn't take another
    // session off the number.
    if (std::exchange(isRunning, false)) --programs().running;
  }

  bool isRunning = true;
  int automationSecurity = 1;
};

struct OpenWorkbook {
  // Counts from here until close; letting go of the last reference doesn't lower the number.
  // Copying is forbidden because a copy could count down a second time.
  explicit OpenWorkbook(Workbook opened) : file(std::move(opened)) { ++programs().openWorkbooks; }
  OpenWorkbook(const OpenWorkbook&) = delete;
  OpenWorkbook& operator=(const OpenWorkbook&) = delete;

  void close() {
    // Only the number changes. The file stays in memory, so objects that still hold this workbook
    // can go on reading it.
    if (std::exchange(isOpen, false)) --programs().openWorkbooks;
  }

  Workbook file;
  bool isOpen = true;
};
using Opened = std::shared_ptr<OpenWorkbook>;

// Some cells of a sheet that is open.
struct Area {
  Opened workbook;
  std::size_t sheetIndex;
  // Counts from 0, with the last row and column included.
  WorkbookRange range;

  WorkbookSheet& sheet() const { return workbook->file.sheets[sheetIndex]; }
  WorkbookCell first() const { return sheet().cell(range.firstRow, range.firstColumn); }
  WorkbookFormat look() const { return first().look(); }
  Area at(int row, int column) const {
    // Row and column count from 1 at the area's first cell and may lead out of the area. With
    // firstRow 4, row 1 is 4 and row 3 is 6; with firstRow 0, row 0 becomes -1, which isOnSheet
    // has to refuse before the result is used.
    const int r = range.firstRow + row - 1, c = range.firstColumn + column - 1;
    return {workbook, sheetIndex, {r, c, r, c}};
  }
  bool isOnSheet() const {
    return range.firstRow >= 0 && range.firstColumn >= 0 && range.lastRow < WorkbookSheet::kMostRows &&
           range.lastColumn < WorkbookSheet::kMostColumns;
  }
  // Changes the first cell only, however large the area is, and creates it if the sheet has none
  // there yet.
  void change(const std::function<void(WorkbookCell&, WorkbookFormat&)>& change) const {
    WorkbookCell& cell = sheet().cells[{range.firstRow, range.firstColumn}];
    WorkbookFormat format = cell.look();
    change(cell, format);
    // Formats are shared by pointer. The edited copy becomes a new one, so that other cells with
    // the old format keep their look.
    cell.format = std::make_shared<WorkbookFormat>(format);
  }
};

template <typename Object, typename... Args>
ProgramAnswer give(Args&&... arguments) {
  // The bare pointer carries the new object's reference, which putResult hands to the caller or
  // releases.
  return ProgramValue(static_cast<IDispatch*>(new Object(std::forward<Args>(arguments)...)));
}

template <typename Object>
class AreaObject : public ProgramObject<Object> {
 public:
  explicit AreaObject(Area of) : area(std::move(of)) {}

  const Area area;
};

using Arguments = const ProgramArguments&;

struct Font final : AreaObject<Font> {
  using AreaObject::AreaObject;

  static const std::vector<ProgramMember<Font>>& members() {
    static const std::vector<ProgramMember<Font>> all = {
        {99, L"Color", kGet,
         [](Font& o, Arguments) -> ProgramAnswer { return ProgramValue(double(o.area.look().fontColor)); }},
        {96, L"Bold", kGet, [](Font& o, Arguments) -> ProgramAnswer { return o.area.look().isBold; }},
        {101, L"Italic", kGet, [](Font& o, Arguments) -> ProgramAnswer { return o.area.look().isItalic; }},
        {110, L"Name", kGet, [](Font& o, Arguments) -> ProgramAnswer { return o.area.look().fontName; }},
        {104, L"Size", kGet, [](Font& o, Arguments) -> ProgramAnswer { return o.area.look().fontSize; }},
        {105, L"Strikethrough", kGet,
         [](Font& o, Arguments) -> ProgramAnswer { return o.area.look().isStruckOut; }},
        {106, L"Underline", kGet, [](Font& o, Arguments) -> ProgramAnswer {
           // No line gives -4142, one gives 2, and two or more give -4119.
           const int lines = o.area.look().underlines;
           return lines == 0 ? -4142 : lines == 1 ? 2 : -4119;
         }}};
    return all;
  }
};

struct Interior final : AreaObject<Interior> {
  using AreaObject::AreaObject;

  static const std::vector<ProgramMember<Interior>>& members() {
    static const std::vector<ProgramMember<Interior>> all = {
        {99, L"Color", kGet, [](Interior& o, Arguments) -> ProgramAnswer {
           const WorkbookFormat look = o.area.look();
           // A cell without a fill reads as white, whatever its fill field holds. The colour
           // leaves as a double, not as an int.
           return ProgramValue(double(look.hasFill ? look.fill : 0xFFFFFF));
         }}};
    return all;
  }
};

// One row or column of a sheet, or all of an area's.
struct Lines final : AreaObject<Lines> {
  Lines(Area of, bool areRows) : AreaObject(std::move(of)), isRows(areRows) {}

  static const std::vector<ProgramMember<Lines>>& members() {
    static const std::vector<ProgramMember<Lines>> all = {
        {118, L"Count", kGet,
         [](Lines& o, Arguments) -> ProgramAnswer {
           return o.isRows ? o.area.range.rows() : o.area.range.columns();
         }},
        {170, L"Item", kGet,
         [](Lines& o, Arguments given) -> ProgramAnswer {
           const int index = asInteger(given, 0, 1);
           // The item is an area of a single cell that stands for its whole line. In an area that
           // starts at row 4, item 3 of the rows is the cell in row 6 and the area's first column.
           const Area line = o.isRows ? o.area.at(index, 1) : o.area.at(1, index);
           return line.isOnSheet() ? give<Lines>(line, o.isRows) : std::nullopt;
         }},
        {268, L"Hidden", kGet, [](Lines& o, Arguments) -> ProgramAnswer {
           // Only the first line of the area is asked, so for several lines the answer says
           // nothing about the others.
           const WorkbookSheet& sheet = o.area.sheet();
           return o.isRows ? sheet.hiddenRows.contains(o.area.range.firstRow)
                           : sheet.hiddenColumns.contains(o.area.range.firstColumn);
         }}};
    return all;
  }

  const bool isRows;
};

// An apostrophe marks a text; without it the program makes of it what it can.
WorkbookCell entered(const ProgramValue& value) {
  if (const auto* number = std::get_if<double>(&value)) return {*number, {}};
  if (const auto* whole = std::get_if<int>(&value)) return {double(*whole), {}};
  const auto* text = std::get_if<std::wstring>(&value);
  // Truth values, objects and empty values end here too and leave the cell empty. An empty text
  // must not get further: front() needs a character, and wcstod would leave end at the terminator,
  // which reads as the number 0.
  if (!text || text->empty()) return {};
  // So '12 becomes the text 12 and not a number.
  if (text->front() == L'\'') return {text->substr(1), {}};
  if (text->front() == L'=') {
    // Nothing is calculated. The formula is noted in the settings, and the cell gets a text that
    // shows it was taken as one: =A1 becomes #=A1.
    programs().formulas.push_back(*text);
    return {L"#" + *text, {}};
  }
  wchar_t* end = nullptr;
  const double number = std::wcstod(text->c_str(), &end);
  // Only a text that is a number to its very end becomes one: 1e3 is stored as 1000, while 1.5 kg
  // stays a text.
  if (*end == 0) return {number, {}};
  return {*text, {}};
}

// Numbers with a format of their own need room.
std::wstring shownText(const Area& cell) {
  const WorkbookCell content = cell.first();
  const std::wstring text = content.text();
  constexpr double kPixelsOfPoint = 4.0 / 3, kMargin = 5, kDigit = 7;
  const double pixels = cell.sheet().columnWidth(cell.range.firstColumn) * kPixelsOfPoint;
  // A width of 54 points is 72 pixels; less the margin of 5 and at 7 a digit that is 9.57, so 9
  // characters fit. At least one always does, which keeps the cast from a negative number.
  const auto room = static_cast<std::size_t>(std::max((pixels - kMargin) / kDigit, 1.0));
  const bool needsRoom =
      std::holds_alternative<double>(content.value) && !content.look().numberFormat.empty();
  // A number that is too long is replaced as a whole by as many signs as fit, never cut, since a
  // part of it would read as another number.
  return needsRoom && text.size() > room ? std::wstring(room, L'#') : text;
}

struct Cells final : AreaObject<Cells> {
  using AreaObject::AreaObject;

  // Dates are no numbers there.
  static ProgramAnswer getValue(Cells& o, Arguments) {
    const WorkbookCell cell = o.area.first();
    if (const auto* text = std::get_if<std::wstring>(&cell.value)) return *text;
    const auto* number = std::get_if<double>(&cell.value);
    // Dates, truth values and empty cells all succeed with an empty value, so a caller can't tell
    // them apart by this member.
    return number && !isDateFormat(cell.look().numberFormat) ? ProgramValue(*number) : kNothing;
  }
  static ProgramAnswer putValue(Cells& o, Arguments given) {
    if (given.empty()) return std::nullopt;
    // Only the value is taken over; the number format that the cell had stays.
    o.area.change([&](WorkbookCell& cell, WorkbookFormat&) { cell.value = entered(given[0]).value; });
    return kNothing;
  }
  static ProgramAnswer putFormat(Cells& o, Arguments given) {
    const auto* code = given.empty() ? nullptr : std::get_if<std::wstring>(&given[0]);
    // Anything but a text is refused before change is called, so a failed call creates no cell.
    if (!code) return std::nullopt;
    o.area.change([&](WorkbookCell&, WorkbookFormat& format) { format.numberFormat = *code; });
    return kNothing;
  }
  static ProgramAnswer putWidth(Cells& o, Arguments given) {
    constexpr double kPointsOfDigit = 5.25, kMargin = 3.75;
    // A missing width, or one that isn't an int, becomes -1 and is refused below.
    const int digits = asInteger(given, 0, -1);
    if (digits < 0 || digits > 255) return std::nullopt;
    // The reverse of the sum in shownText: 8 digits make 45.75 points, which are 61 pixels, and
    // these have room for 8 characters again. Only the first column of the area is set.
    o.area.sheet().columnWidths[o.area.range.firstColumn] = digits * kPointsOfDigit + kMargin;
    return kNothing;
  }

  static const std::vector<ProgramMember<Cells>>& members() {
    static const std::vector<ProgramMember<Cells>> all = {
        {170, L"Item", kGet,
         [](Cells& o, Arguments given) -> ProgramAnswer {
           // Either index may be left out and is then 1. The cell may lie outside this area as
           // long as it is on the sheet.
           const Area cell = o.area.at(asInteger(given, 0, 1), asInteger(given, 1, 1));
           return cell.isOnSheet() ? give<Cells>(cell) : std::nullopt;
         }},
        {138, L"Text", kGet, [](Cells& o, Arguments) -> ProgramAnswer { return shownText(o.area); }},
        {129, L"Interior", kGet, [](Cells& o, Arguments) { return give<Interior>(o.area); }},
        {146, L"Font", kGet, [](Cells& o, Arguments) { return give<Font>(o.area); }},
        {122, L"Width", kGet,
         [](Cells& o, Arguments) -> ProgramAnswer {
           return o.area.sheet().columnWidth(o.area.range.firstColumn);
         }},
        {123, L"Height", kGet,
         [](Cells& o, Arguments) -> ProgramAnswer {
           return o.area.sheet().rowHeight(o.area.range.firstRow);
         }},
        {136, L"HorizontalAlignment", kGet,
         [](Cells& o, Arguments) -> ProgramAnswer { return o.area.look().horizontal; }},
        {137, L"VerticalAlignment", kGet,
         [](Cells& o, Arguments) -> ProgramAnswer { return o.area.look().vertical; }},
        {134, L"Orientation", kGet,
         [](Cells& o, Arguments) -> ProgramAnswer {
           const int rotation = o.area.look().rotation;
           // Only unturned text has a number of its own; any other rotation goes out as it is
           // stored.
           return rotation == 0 ? -4128 : rotation;
         }},
        {1385, L"MergeArea", kGet,
         [](Cells& o, Arguments) {
           const WorkbookRange& cell = o.area.range;
           // Asks for the block around the first cell only; the rest of a larger area has no say
           // in it.
           return give<Cells>(Area{o.area.workbook, o.area.sheetIndex,
                                   o.area.sheet().block(cell.firstRow, cell.firstColumn)});
         }},
        {258, L"Rows", kGet, [](Cells& o, Arguments) { return give<Lines>(o.area, true); }},
        {241, L"Columns", kGet, [](Cells& o, Arguments) { return give<Lines>(o.area, false); }},
        {257, L"Row", kGet, [](Cells& o, Arguments) -> ProgramAnswer { return o.area.range.firstRow + 1; }},
        {240, L"Column", kGet,
         [](Cells& o, Arguments) -> ProgramAnswer { return o.area.range.firstColumn + 1; }},
        {111, L"Clear", kCall,
         [](Cells& o, Arguments) -> ProgramAnswer {
           // Takes away the value and the format together, of the first cell only. Where there is
           // no cell, nothing happens.
           o.area.sheet().cells.erase({o.area.range.firstRow, o.area.range.firstColumn});
           return kNothing;
         }},
        {6, L"Value", kGet, getValue},
        {6, L"Value", kPut, putValue},
        {193, L"NumberFormat", kPut, putFormat},
        {242, L"ColumnWidth", kPut, putWidth}};
    return all;
  }
};

struct Sheet final : AreaObject<Sheet> {
  using AreaObject::AreaObject;

  static const std::vector<ProgramMember<Sheet>>& members() {
    static const std::vector<ProgramMember<Sheet>> all = {
        {238, L"Cells", kGet, [](Sheet& o, Arguments) { return give<Cells>(o.area); }},
        {412, L"UsedRange", kGet,
         [](Sheet& o, Arguments) {
           return give<Cells>(Area{o.area.workbook, o.area.sheetIndex, o.area.sheet().used()});
         }},
        {258, L"Rows", kGet, [](Sheet& o, Arguments) { return give<Lines>(o.area, true); }},
        {241, L"Columns", kGet, [](Sheet& o, Arguments) { return give<Lines>(o.area, false); }}};
    return all;
  }
};

struct Sheets final : ProgramObject<Sheets> {
  explicit Sheets(Opened of) : workbook(std::move(of)) {}

  static const std::vector<ProgramMember<Sheets>>& members() {
    static const std::vector<ProgramMember<Sheets>> all = {
        {170, L"Item", kGet, [](Sheets& o, Arguments given) -> ProgramAnswer {
           // A sheet can be asked for by number only: a name isn't an int, becomes 0 and fails the
           // test below.
           const int index = asInteger(given, 0, 0);
           if (index < 1 || static_cast<std::size_t>(index) > o.workbook->file.sheets.size())
             return std::nullopt;
           // The area spans the whole sheet from its first cell, so indexes given to Cells, Rows
           // and Columns are those of the sheet itself.
           return give<Sheet>(Area{o.workbook,
                                   static_cast<std::size_t>(index - 1),
                                   {0, 0, WorkbookSheet::kMostRows - 1, WorkbookSheet::kMostColumns - 1}});
         }}};
    return all;
  }

  const Opened workbook;
};

struct Book final : ProgramObject<Book> {
  explicit Book(Opened of) : workbook(std::move(of)) {}

  static const std::vector<ProgramMember<Book>>& members() {
    static const std::vector<ProgramMember<Book>> all = {
        {494, L"Worksheets", kGet, [](Book& o, Arguments) { return give<Sheets>(o.workbook); }},
        {277, L"Close", kCall, [](Book& o, Arguments) -> ProgramAnswer {
           o.workbook->close();
           return kNothing;
         }}};
    return all;
  }

  const Opened workbook;
};

std::optional<Workbook> openFile(const std::wstring& path) {
  // An empty path means a new workbook with one sheet. It comes from no file, so onOpen isn't
  // called for it.
  if (path.empty()) return Workbook{.sheets = {WorkbookSheet()}};
  try {
    Workbook workbook = openWorkbook(path);
    // Runs inside the try block, so a runtime_error from this function makes opening fail just as
    // an unreadable file does. Exceptions of other kinds pass through to the caller.
    programs().onOpen(workbook);
    return workbook;
  } catch (const std::runtime_error&) {
    return std::nullopt;
  }
}

struct Books final : ProgramObject<Books> {
  explicit Books(std::shared_ptr<Session> of) : session(std::move(of)) {}

  static ProgramAnswer add(Books& o, Arguments given) {
    const auto* path = given.empty() ? nullptr : std::get_if<std::wstring>(&given[0]);
    // Without a path that is a text, nothing is opened and the call fails.
    std::optional<Workbook> file = path ? openFile(*path) : std::nullopt;
    if (!file) return std::nullopt;
    constexpr int kNoMacros = 3;
    // The setting is read at this moment, so a caller that wants no macros has to set
    // AutomationSecurity before Add. A session starts with 1, under which they count as run.
    if (file->hasMacros && o.session->automationSecurity != kNoMacros) ++programs().macros;
    return give<Book>(std::make_shared<OpenWorkbook>(std::move(*file)));
  }

  static const std::vector<ProgramMember<Books>>& members() {
    static const std::vector<ProgramMember<Books>> all = {{181, L"Add", kCall, add}};
    return all;
  }

  const std::shared_ptr<Session> session;
};

struct Application final : ProgramObject<Application> {
  // Accepts a setting and drops it; the caller sees success, but nothing is stored.
  static ProgramAnswer heed(Application&, Arguments) { return kNothing; }

  static const std::vector<ProgramMember<Application>>& members() {
    static const std::vector<ProgramMember<Application>> all = {
        {558, L"Visible", kPut, heed},
        {343, L"DisplayAlerts", kPut, heed},
        {2690, L"FileValidation", kPut, heed},
        {2544, L"AutomationSecurity", kPut,
         [](Application& o, Arguments given) -> ProgramAnswer {
           // A value that isn't an int sets 1 again and so lets macros run.
           o.session->automationSecurity = asInteger(given, 0, 1);
           return kNothing;
         }},
        {392, L"Version", kGet,
         [](Application&, Arguments) -> ProgramAnswer { return std::wstring(L"16.0"); }},
        {572, L"Workbooks", kGet, [](Application& o, Arguments) { return give<Books>(o.session); }},
        {302, L"Quit", kCall, [](Application& o, Arguments) -> ProgramAnswer {
           // Open workbooks aren't closed by this and stay in their own count.
           o.session->quit();
           return kNothing;
         }}};
    return all;
  }

  // Made along with the object, so creating an Application already counts as a running program.
  const std::shared_ptr<Session> session = std::make_shared<Session>();
};

// Both functions below search this table, so a name that is found leads to an id that can be
// created.
constexpr struct {
  const wchar_t* name;
  GUID id;
} kPrograms[] = {
    {L"Excel.Application", {0x24500, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}}},
    {L"KET.APPLICATION", {0x45540001, 0x44A9, 0x4DB2, {0xA2, 0x1C, 0x66, 0x77, 0x2A, 0x2C, 0x9A, 0x10}}}};

}  // namespace

HRESULT CLSIDFromProgID(LPCWSTR name, GUID* id) {
  // The caller may write the name in any case, but the set of missing programs has to hold it
  // exactly as the table does.
  for (const auto& program : kPrograms)
    if (text::equalNoCase(program.name, name) && !programs().missing.contains(program.name)) {
      *id = program.id;
      return S_OK;
    }
  return CO_E_CLASSSTRING;
}

HRESULT createSpreadsheetProgram(const GUID& wanted, const IID& id, void** object) {
  for (const auto& program : kPrograms) {
    // Asked again here, because a caller may hold the id without having looked up the name.
    if (!IsEqualGUID(program.id, wanted) || programs().missing.contains(program.name)) continue;
    return giveNew(new Application, id, object);
  }
  return REGDB_E_CLASSNOTREG;
}
