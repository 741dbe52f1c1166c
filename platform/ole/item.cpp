/*
 * Makes objects from files, from the clipboard or from other objects, and keeps each as one
 * OleItemRecord. The helpers build a complete record or none, and take puts it in place and
 * reports the change, so a failed step leaves the old object as it was. Links hold a path and a
 * picture but no contents, and UpdateLink builds them again from the file. Saving, comparing and
 * copying to the clipboard go through the record's byte form.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "afx/ole_paste_special.h"
#include "platform/machine/call_log.h"
#include "platform/machine/dib.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/metafiles.h"
#include "platform/machine/user_settings.h"
#include "platform/ole/item_record.h"

namespace {

// Objects in the form in which documents keep them.
UINT itemFormat() { return RegisterClipboardFormatW(L"Embedded Object"); }

// Tests can have any step fail, with 0, or throw, with -1.
BOOL succeeds(const wchar_t* step) {
  const long long answer = Machine::current().calls.answer(step, 1);
  if (answer < 0) throw COleException();
  return answer != 0;
}

std::optional<OleItemRecord> itemOfFile(const std::wstring& file) {
  constexpr std::int64_t kLargest = std::int64_t{64} << 20;
  Files& files = Machine::current().files;
  std::string contents;
  // The limit is 64 MiB, 67,108,864 bytes, tested before anything is read. A file of unknown size
  // counts as 0 here and is left to read to refuse.
  if (files.size(file).value_or(0) > kLargest || files.read(file, contents) != FileStatus::Ok)
    return std::nullopt;
  return makeTextItem({contents.begin(), contents.end()});
}

std::optional<OleItemRecord> linkTo(const std::wstring& file) {
  // A link starts as the full item of its file and then drops the contents, so a file that
  // itemOfFile refuses can't be linked to.
  std::optional<OleItemRecord> link = itemOfFile(file);
  if (!link) return link;
  link->type = OT_LINK;
  link->source = file;
  link->contents.clear();
  return link;
}

// A pixel of the bitmap is one of the screen.
OleItemRecord bitmapItem(Pixels pixels) {
  const RECT place{0, 0, pixels.width, pixels.height};
  // Extents are in hundredths of a millimetre, 2540 to the inch. At 96 dots per inch, 100 pixels
  // give 2645.83, rounded to 2646.
  const double perPixel = 2540.0 / Machine::current().settings.dotsPerInch;
  const SIZE size{static_cast<LONG>(std::lround(place.right * perPixel)),
                  static_cast<LONG>(std::lround(place.bottom * perPixel))};
  const HDC context = CreateEnhMetaFileW(nullptr, nullptr, nullptr, nullptr);
  drawPicture(context, place, std::move(pixels));
  const OwnedPicture picture(CloseEnhMetaFile(context));
  return *makeStaticItem(picture->bytes, size);
}

std::optional<OleItemRecord> bitmapOnClipboard() {
  const COleDataObject clipboard;
  const auto copied = clipboard.GetData(CF_DIB);
  auto pixels = copied ? readDib(*copied) : std::nullopt;
  // CF_BITMAP is tried only when CF_DIB is absent or unreadable; its bytes are read as a bitmap
  // file.
  if (const auto file = pixels ? std::nullopt : clipboard.GetData(CF_BITMAP)) pixels = readBitmapFile(*file);
  if (!pixels) return std::nullopt;
  return bitmapItem(std::move(*pixels));
}

std::optional<OleItemRecord> pictureOnClipboard() {
  const COleDataObject clipboard;
  // An enhanced metafile decides the outcome: if it can't be read, the other formats aren't tried.
  if (auto picture = clipboard.GetData(CF_ENHMETAFILE)) return makeStaticItem(std::move(*picture));
  const auto old = clipboard.GetData(CF_METAFILEPICT);
  // Too few bytes for the header count as no metafile, which also keeps the subtraction below from
  // going under 0.
  if (!old || old->size() < sizeof(METAFILEPICT)) return bitmapOnClipboard();
  const auto head = RecordReader(*old).at<METAFILEPICT>(0);
  const OwnedPicture picture(SetWinMetaFileBits(static_cast<UINT>(old->size() - sizeof head),
                                                old->data() + sizeof head, nullptr, &head));
  // The header's extents are given as the size, in place of the one in the picture's frame.
  return picture ? makeStaticItem(picture->bytes, SIZE{head.xExt, head.yExt}) : std::nullopt;
}

}  // namespace

COleClientItem::COleClientItem(COleDocument*) : record_(std::make_unique<OleItemRecord>()) {}
COleClientItem::~COleClientItem() = default;

// Changes of the whole record end here. The TRUE lets callers chain it after their checks with &&.
BOOL COleClientItem::take(OleItemRecord record) {
  *record_ = std::move(record);
  OnChange();
  return TRUE;
}

BOOL COleClientItem::CanPaste() {
  const COleDataObject clipboard;
  const UINT formats[] = {itemFormat(), CF_ENHMETAFILE, CF_METAFILEPICT, CF_DIB, CF_BITMAP};
  return std::any_of(std::begin(formats), std::end(formats),
                     [&](UINT format) { return clipboard.IsDataAvailable(format); });
}

BOOL COleClientItem::CreateFromFile(LPCWSTR file) {
  auto made =
      succeeds(L"CreateFromFile") ? itemOfFile(Machine::current().files.typedName(file)) : std::nullopt;
  return made && take(std::move(*made));
}

BOOL COleClientItem::CreateLinkFromFile(LPCWSTR file) {
  auto made =
      succeeds(L"CreateLinkFromFile") ? linkTo(Machine::current().files.typedName(file)) : std::nullopt;
  return made && take(std::move(*made));
}

BOOL COleClientItem::CreateNewItem(LPCWSTR className) {
  return std::wstring_view(className) == kTextClass && succeeds(L"CreateNewItem") && take(*makeTextItem({}));
}

BOOL COleClientItem::CreateFromClipboard(UINT pictureFormat) {
  if (!succeeds(L"CreateFromClipboard")) return FALSE;
  const auto bytes = COleDataObject().GetData(itemFormat());
  auto record = bytes ? OleItemRecord::fromBytes(*bytes) : std::nullopt;
  // Whoever asks for an enhanced metafile needs a picture to draw, so a record without one is
  // refused.
  if (!record || (pictureFormat == CF_ENHMETAFILE && record->picture.empty())) return FALSE;
  return take(std::move(*record));
}

BOOL COleClientItem::CreateStaticFromClipboard() {
  auto made = succeeds(L"CreateStaticFromClipboard") ? pictureOnClipboard() : std::nullopt;
  return made && take(std::move(*made));
}

BOOL COleClientItem::CreateCloneFrom(const COleClientItem* source) {
  return succeeds(L"CreateCloneFrom") && take(*source->record_);
}

OLE_OBJTYPE COleClientItem::GetType() const { return record_->type; }
const std::wstring& COleClientItem::GetUserType() const { return record_->className; }
const std::wstring& COleClientItem::GetLinkSource() const { return record_->source; }
DWORD COleClientItem::GetLinkUpdateOptions() const { return record_->updateOptions; }
DWORD COleClientItem::GetDrawAspect() const { return record_->aspect; }

BOOL COleClientItem::SetLinkSource(LPCWSTR file) {
  if (record_->type != OT_LINK) return FALSE;
  record_->source = Machine::current().files.typedName(file);
  // Only the path changes; picture and extent are those of the old file until UpdateLink runs.
  OnChange();
  return TRUE;
}

void COleClientItem::SetLinkUpdateOptions(DWORD options) {
  if (std::exchange(record_->updateOptions, options) != options) OnChange();
}

void COleClientItem::SetDrawAspect(DWORD aspect) {
  if (std::exchange(record_->aspect, aspect) != aspect) OnChange();
}

BOOL COleClientItem::GetExtent(SIZE* size) const {
  if (!succeeds(L"GetExtent") || !record_->extent) return FALSE;
  *size = *record_->extent;
  return TRUE;
}

BOOL COleClientItem::GetCachedExtent(SIZE* size) const {
  if (!succeeds(L"GetCachedExtent") || !record_->cachedExtent) return FALSE;
  *size = *record_->cachedExtent;
  return TRUE;
}

void COleClientItem::SetHostNames(LPCWSTR application, LPCWSTR document) {
  Machine::current().calls.add(L"SetHostNames", L"%s, %s", application, document);
  succeeds(L"SetHostNames");
}

BOOL COleClientItem::Draw(CDC* context, const RECT& place) {
  if (!succeeds(L"OLE item's Draw")) return FALSE;
  const OwnedPicture picture(makePicture(record_->picture));
  return picture && PlayEnhMetaFile(context->m_hDC, picture.get(), &place);
}

void COleClientItem::DoVerb(LONG verb, CWnd*) {
  Machine::current().calls.add(L"DoVerb", L"%d, %s", verb,
                               record_->source.empty() ? record_->className : record_->source);
}

BOOL COleClientItem::Reload() {
  if (!succeeds(L"Reload")) return FALSE;
  if (record_->type == OT_LINK) return UpdateLink();
  return TRUE;
}

BOOL COleClientItem::UpdateLink() {
  if (record_->type != OT_LINK || !succeeds(L"UpdateLink")) return FALSE;
  std::optional<OleItemRecord> now = linkTo(record_->source);
  if (!now) return FALSE;
  // linkTo starts with default aspect and options, so the item's own are carried over; otherwise
  // an update would reset them.
  now->aspect = record_->aspect;
  now->updateOptions = record_->updateOptions;
  // A file that gives the same bytes counts as updated, with no OnChange.
  return now->toBytes() == record_->toBytes() || take(std::move(*now));
}

BOOL COleClientItem::FreezeLink() {
  if (record_->type != OT_LINK) return FALSE;
  // The picture and extents stay, so the object looks the same with no file behind it.
  OleItemRecord frozen = *record_;
  frozen.type = OT_STATIC;
  frozen.source.clear();
  return take(std::move(frozen));
}

BOOL COleClientItem::ConvertTo(LPCWSTR className) {
  if (std::wstring_view(className) != kTextClass || record_->type != OT_EMBEDDED || !succeeds(L"ConvertTo"))
    return FALSE;
  auto made = makeTextItem(record_->contents);
  if (!made) return FALSE;
  // The item is built anew from its contents; of the old settings only the aspect is kept.
  made->aspect = record_->aspect;
  return take(std::move(*made));
}

void COleClientItem::CopyToClipboard() {
  succeeds(L"CopyToClipboard");
  COleDataSource source;
  source.CacheData(itemFormat(), record_->toBytes());
  // Goes beside the record so that pictureOnClipboard, or a program that reads metafiles, has
  // something to take.
  if (!record_->picture.empty()) source.CacheData(CF_ENHMETAFILE, record_->picture);
  source.SetClipboard();
}

void COleClientItem::Serialize(CArchive& archive) {
  succeeds(L"OLE item's Serialize");
  if (archive.IsStoring()) {
    const std::vector<BYTE> bytes = record_->toBytes();
    const auto size = static_cast<DWORD>(bytes.size());
    archive.file().Write(&size, sizeof size);
    archive.file().Write(bytes.data(), bytes.size());
    return;
  }
  DWORD size = 0;
  archive.file().Read(&size, sizeof size);
  // The stored size is held to the length of the file before memory is taken: a size of
  // 4,000,000,000 in a file of 10,000 bytes makes a buffer of 10,000.
  std::vector<BYTE> bytes(std::min<std::size_t>(size, archive.file().GetLength()));
  // Shrinks to what was really read, so that fromBytes sees a cut-off record as damaged.
  bytes.resize(archive.file().Read(bytes.data(), bytes.size()));
  auto record = OleItemRecord::fromBytes(bytes);
  if (!record) throw COleException();
  if (record->toBytes() != record_->toBytes()) take(std::move(*record));
}
