/*
 * Keeps a text record in named shared memory of what was copied last: the paths of two drawings
 * and the four sides of a cell range. Writing checks and builds the whole text first, then opens
 * or creates the memory, deletes the drawings of the record before and overwrites it. Reading
 * takes a copy of the text and splits it by the same tags. SharedText owns the handle and the view
 * for both.
 */
#include "tables/copying/copy_record.h"

#include <algorithm>
#include <string>

#include "access/leading_number.h"
#include "kxcore/paths.h"
#include "strings/characters.h"
#include "strings/format.h"
#include "strings/utf16.h"
#include "win/file_mappings.h"
#include "win/files.h"

bool pastedFromCopyRecord = false;

namespace {

constexpr const wchar_t* kName = L"KSTXTableCopyData";
constexpr DWORD kMappingSize = 4096;
// 1024 UTF-16 units take 2048 bytes, so the view that SharedText maps fits into the mapping.
constexpr std::size_t kRoom = 1024;  // in characters, with the zero at the end

// The tags are part of what other running instances read and write, so their spelling has to stay
// exactly as it is.
constexpr std::wstring_view kClipDrawing = L"CilpFileName:", kReplaceDrawing = L"ReplaceFileName:";

// Ties a tag to the member it stands for, so that writing and reading go through the same list and
// can't differ in a side.
struct Side {
  std::wstring_view tag;
  int TableCellRange::*row;
};
constexpr Side kSides[] = {{L"TopRow:", &TableCellRange::topRow},
                           {L"BottomRow:", &TableCellRange::bottomRow},
                           {L"LeftColumn:", &TableCellRange::leftColumn},
                           {L"RightColumn:", &TableCellRange::rightColumn}};

// The shared memory for as long as this lives. Other programs may write there at any time, so that nothing is
// read where it stands.
class SharedText {
 public:
  explicit SharedText(HANDLE mapping)
      : mapping_(mapping),
        view_(mapping ? MapViewOfFile(mapping, FILE_MAP_READ | FILE_MAP_WRITE, 0, 0, kRoom * sizeof(char16_t))
                      : nullptr) {}
  // After keepMapping only the view goes. The handle then stays open until the process ends, and
  // the named memory with it.
  ~SharedText() {
    if (view_) UnmapViewOfFile(view_);
    if (mapping_) CloseHandle(mapping_);
  }
  SharedText(const SharedText&) = delete;
  SharedText& operator=(const SharedText&) = delete;

  explicit operator bool() const { return view_ != nullptr; }
  // The memory lives on with this instance.
  void keepMapping() { mapping_ = nullptr; }

  // Copies the 1023 units that can hold text, then cuts at the first zero. Without a zero, find
  // gives npos and min keeps the full length.
  std::wstring read() const {
    std::u16string text(static_cast<const char16_t*>(view_), kRoom - 1);
    text.resize(std::min(text.find(u'\0'), text.size()));
    return text::fromUtf16(text);
  }
  // The ending zero is copied too, so the text must be shorter than kRoom; writeTableCopyRecord
  // sees to that.
  void write(const std::u16string& text) const {
    std::copy_n(text.c_str(), text.size() + 1, static_cast<char16_t*>(view_));
  }

 private:
  HANDLE mapping_;
  void* view_;
};

HANDLE openRecord() { return OpenFileMappingW(FILE_MAP_READ | FILE_MAP_WRITE, FALSE, kName); }

// A drawing that lies directly in the folder for temporary files; what else the record names isn't ours.
bool isLeftOverDrawing(std::wstring_view path) {
  wchar_t folder[MAX_PATH];
  const std::size_t length = GetTempPathW(MAX_PATH, folder);
  if (length == 0 || path.size() <= length ||
      !text::equalNoCase(path.substr(0, length), std::wstring_view(folder, length)))
    return false;
  const std::wstring name = text::lower(path.substr(length));
  return name.ends_with(L".dwg") && name.find_first_of(L"\\/:") == name.npos;
}

void deleteDrawingsOf(const std::wstring& record, const KxString& clipDrawing,
                      const KxString& replaceDrawing) {
  for (const KxString& group : kxutSplitString(record.c_str(), L';')) {
    const bool isClip = group.view().starts_with(kClipDrawing);
    if (!isClip && !group.view().starts_with(kReplaceDrawing)) continue;
    const KxString path = group.view().substr((isClip ? kClipDrawing : kReplaceDrawing).size());
    const bool isNamedAgain = clipDrawing == path || replaceDrawing == path;
    if (!isNamedAgain && isLeftOverDrawing(path.view())) DeleteFileW(path);
  }
}

// Takes a group such as TopRow:3,BottomRow:5 apart at the commas. A side that isn't named keeps
// the value it had.
void readSides(const KxString& group, TableCellRange& range) {
  for (const KxString& item : kxutSplitString(group, L','))
    for (const Side& side : kSides) {
      if (!item.view().starts_with(side.tag)) continue;
      range.*side.row = leadingNumber(item.kszPtr() + side.tag.size());
    }
}

}  // namespace

bool writeTableCopyRecord(const KxString& clipDrawing, const KxString& replaceDrawing,
                          const TableCellRange& range) {
  // A semicolon ends a group in the record, so a path with one would be read back cut short.
  for (const KxString& path : {clipDrawing, replaceDrawing})
    if (path.view().find(L';') != std::wstring_view::npos) return false;
  std::wstring record = text::format(L"%s%s;%s%s;", std::wstring(kClipDrawing), clipDrawing,
                                     std::wstring(kReplaceDrawing), replaceDrawing);
  // The first side follows the semicolon of the path before it, each further one a comma:
  // TopRow:3,BottomRow:5,LeftColumn:0,RightColumn:2.
  for (const Side& side : kSides)
    record +=
        text::format(L"%s%s%d", record.back() == L';' ? L"" : L",", std::wstring(side.tag), range.*side.row);
  const std::u16string units = text::toUtf16(record);
  if (units.size() >= kRoom) return false;

  // When the memory is already there, its old text must be read before it is overwritten, as it
  // alone names the drawings to delete. When it isn't, this process creates it and has to keep the
  // handle open.
  const HANDLE present = openRecord();
  SharedText shared(
      present ? present
              : CreateFileMappingW(INVALID_HANDLE_VALUE, nullptr, PAGE_READWRITE, 0, kMappingSize, kName));
  if (!shared) return false;
  if (present)
    deleteDrawingsOf(shared.read(), clipDrawing, replaceDrawing);
  else
    shared.keepMapping();
  shared.write(units);
  return true;
}

bool readTableCopyRecord(KxString& clipDrawing, KxString& replaceDrawing, TableCellRange& range) {
  if (const SharedText shared(openRecord()); shared)
    for (const KxString& group : kxutSplitString(shared.read().c_str(), L';')) {
      if (group.view().starts_with(kClipDrawing)) {
        clipDrawing = group.view().substr(kClipDrawing.size());
      } else if (group.view().starts_with(kReplaceDrawing)) {
        replaceDrawing = group.view().substr(kReplaceDrawing.size());
      } else if (!group.isEmpty()) {
        readSides(group, range);
        // The first group that is neither a path nor empty is taken for the sides and ends the
        // reading.
        break;
      }
    }
  // Judges the caller's variables after reading, so what was set in them beforehand counts as
  // present. A side of -1 counts as missing.
  return !clipDrawing.isEmpty() && !replaceDrawing.isEmpty() && range.topRow != -1 &&
         range.leftColumn != -1 && range.bottomRow != -1 && range.rightColumn != -1;
}
