/*
 * Turns the older Windows metafile into an enhanced one. SetWinMetaFileBits steps over an optional
 * placeable head and checks the ordinary one. It then prefers an enhanced picture carried in
 * comment records, and plays the old records into a new metafile context only when that yields
 * nothing. Both ways go through walk, which hands out one whole record at a time. OldPicturePlayer
 * keeps the objects that records create in numbered slots, because later records name them by
 * number alone.
 */
#include <algorithm>

#include "platform/machine/device_context.h"
#include "platform/machine/dib.h"
#include "platform/machine/metafiles.h"
#include "platform/machine/windows_metafile_records.h"
#include "strings/characters.h"

namespace {

constexpr DWORD kPlaceableSignature = 0x9AC6CDD7;
constexpr std::size_t kPlaceableHead = 22;

struct OldRecord {
  RecordReader all;
  // The first 4 bytes are the size of the record in words.
  WORD function() const { return all.at<WORD>(4); }
  // One of the values that follow, each a word.
  short value(std::size_t number) const { return all.at<short>(6 + 2 * number); }
};

// Calls with each record that lies wholly in the picture.
template <typename Each>
void walk(std::span<const BYTE> bytes, Each each) {
  const RecordReader all(bytes);
  for (std::size_t place = kOldPictureHead; all.has(place, 1, 6);) {
    // Doubled in 64 bits, as a size of 0x80000000 words would wrap to 0 in 32.
    const std::uint64_t size = std::uint64_t{all.at<DWORD>(place)} * 2;
    // A record smaller than its own head could keep the loop in place, and one that runs past the
    // end is incomplete; either ends the walk.
    if (size < 6 || !all.has(place, size, 1)) return;
    const OldRecord record{RecordReader(all.part(place, static_cast<std::size_t>(size)))};
    if (record.function() == kEnd) return;
    each(record);
    place += static_cast<std::size_t>(size);
  }
}

std::vector<BYTE> embeddedPicture(std::span<const BYTE> bytes) {
  std::vector<BYTE> picture;
  // Pieces are joined in the order in which they occur. A picture without such comments gives an
  // empty result.
  walk(bytes, [&](const OldRecord& record) {
    if (record.function() != kEscape || record.value(0) != kCommentEscape ||
        record.all.at<DWORD>(10) != kCommentSignature)
      return;
    // The length of the piece is at byte 32, after the signature and the values that follow it.
    const auto piece = record.all.part(kPieceStart, record.all.at<DWORD>(32));
    picture.insert(picture.end(), piece.begin(), piece.end());
  });
  return picture;
}

// Draws the most common records into a context whose drawing becomes the enhanced form.
class OldPicturePlayer {
 public:
  // This mode lets both extents be set freely. play has no case for kSetMapMode, so a mode stored
  // in the picture does not replace it.
  explicit OldPicturePlayer(HDC context) : context_(context) { SetMapMode(context, MM_ANISOTROPIC); }
  ~OldPicturePlayer() {
    // The context comes first, as it may still have some of these objects selected.
    context_->release();
    std::for_each(objects_.begin(), objects_.end(), DeleteObject);
  }
  // A copy would delete the same objects a second time.
  OldPicturePlayer(const OldPicturePlayer&) = delete;
  OldPicturePlayer& operator=(const OldPicturePlayer&) = delete;

  void play(const OldRecord& record) {
    // Right for records that store y before x. In others the first word is a count, a style or an
    // object's number, and the cases below use y for that.
    const short x = record.value(1), y = record.value(0);
    switch (record.function()) {
      case kSetWindowOrigin:
        SetWindowOrgEx(context_, x, y, nullptr);
        return;
      case kSetWindowExtent:
        return setExtent(x, y);
      case kSetTextColor:
        SetTextColor(context_, record.all.at<DWORD>(6));
        return;
      case kMoveTo:
        MoveToEx(context_, x, y, nullptr);
        return;
      case kLineTo:
        LineTo(context_, x, y);
        return;
      case kSetPixel:
        // The colour fills words 0 and 1, so y and x are words 2 and 3.
        SetPixel(context_, record.value(3), record.value(2), record.all.at<DWORD>(6));
        return;
      case kStretchBitmap:
        return drawBitmap(record);
      case kPolyline:
      case kPolygon:
        // The cast restores counts above 32767: 40000 is read as -25536 and becomes 40000 again.
        return drawFigure(record, 1, static_cast<WORD>(y), record.function() == kPolygon);
      case kPolyPolygon:
        return drawFigures(record);
      case kTextOut:
        return drawText(record, 1, static_cast<WORD>(y), true);
      case kExtTextOut:
        // Options other than 0 mean that a rectangle of four words comes before the text, which
        // then starts at word 8 instead of 4.
        return drawText(record, record.value(3) ? 8 : 4, static_cast<WORD>(record.value(2)), false);
      case kCreatePen:
        // The width has a second word that is not used, which puts the colour at byte 12.
        return keep(CreatePen(y, x, record.all.at<DWORD>(12)));
      case kCreateBrush:
        return keep(
            makeTool({.kind = HGDIOBJ__::Brush, .color = record.all.at<DWORD>(8), .isHollow = y == BS_NULL}));
      case kCreateFont:
        return keep(makeFont(record));
      case kSelectObject:
        SelectObject(context_, objectAt(static_cast<WORD>(y)));
        return;
      case kDeleteObject:
        return deleteObject(static_cast<WORD>(y));
    }
  }

 private:
  // One unit is a pixel then, so that the picture keeps its proportions.
  void setExtent(int width, int height) {
    // The viewport stays positive while the window extent keeps its sign, so a height of -100
    // still turns the vertical axis round.
    if (SetWindowExtEx(context_, width, height, nullptr))
      SetViewportExtEx(context_, std::abs(width), std::abs(height), nullptr);
  }

  void drawFigure(const OldRecord& record, std::size_t first, std::size_t count, bool isClosed) {
    // Each point takes 4 bytes. A figure whose points do not all fit in the record is left out as
    // a whole.
    if (!record.all.has(6 + 2 * first, count, 4)) return;
    std::vector<POINT> points;
    for (std::size_t i = 0; i < count; ++i)
      points.push_back({record.value(first + 2 * i), record.value(first + 2 * i + 1)});
    ::drawFigure(context_, points, isClosed);
  }

  void drawFigures(const OldRecord& record) {
    const std::size_t figures = static_cast<WORD>(record.value(0));
    if (!record.all.has(8, figures, 2)) return;
    // The counts of all figures come before the points. With two figures of 3 and 4 points, the
    // counts are words 1 and 2, and the points start at words 3 and 9.
    std::size_t first = 1 + figures;
    for (std::size_t i = 0; i < figures; ++i) {
      const std::size_t count = static_cast<WORD>(record.value(1 + i));
      drawFigure(record, first, count, true);
      first += 2 * count;
    }
  }

  // Its place comes after the text in one record, and before it in the other.
  void drawText(const OldRecord& record, std::size_t first, std::size_t count, bool isPlaceBehind) {
    const auto bytes = record.all.part(6 + 2 * first, count);
    const std::wstring text = text::fromAnsi({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    // Text is padded to whole words: 5 bytes from word 1 fill words 1 to 3, so y is word 4 and x
    // is word 5.
    const std::size_t place = isPlaceBehind ? first + (count + 1) / 2 : 0;
    TextOutW(context_, record.value(place + 1), record.value(place), text.data(),
             static_cast<int>(text.size()));
  }

  void drawBitmap(const OldRecord& record) {
    constexpr std::size_t kStart = 28;
    const RecordReader& all = record.all;
    // A record that ends before the bitmap, or one that readDib cannot read, draws nothing.
    auto pixels = all.size() > kStart ? readDib(all.part(kStart, all.size() - kStart)) : std::nullopt;
    const short x = record.value(10), y = record.value(9);
    if (pixels) drawPicture(context_, {x, y, x + record.value(8), y + record.value(7)}, std::move(*pixels));
  }

  static HFONT makeFont(const OldRecord& record) {
    LOGFONTW font;
    font.lfHeight = record.value(0);
    font.lfEscapement = record.value(2);
    font.lfOrientation = record.value(3);
    font.lfWeight = record.value(4);
    // Five words come before this byte, and the name starts at byte 24.
    font.lfItalic = record.all.at<BYTE>(16);
    std::string name;
    // Stops at the zero or after 31 characters, which leaves the last place of lfFaceName for the
    // closing zero.
    for (std::size_t place = 24; name.size() < 31 && record.all.at<char>(place); ++place)
      name += record.all.at<char>(place);
    const std::wstring face = text::fromAnsi(name);
    std::copy_n(face.begin(), std::min<std::size_t>(face.size(), 31), font.lfFaceName);
    return CreateFontIndirectW(&font);
  }

  void keep(HGDIOBJ object) {
    // Reuses the first empty slot, since the records count on their objects getting the lowest
    // free number.
    const auto free = std::find(objects_.begin(), objects_.end(), nullptr);
    free == objects_.end() ? objects_.push_back(object) : void(*free = object);
  }
  HGDIOBJ objectAt(std::size_t number) const { return number < objects_.size() ? objects_[number] : nullptr; }
  void deleteObject(std::size_t number) {
    // The slot is emptied but not removed, so the numbers of later objects stay as they are.
    if (DeleteObject(objectAt(number))) objects_[number] = nullptr;
  }

  HDC context_;
  std::vector<HGDIOBJ> objects_;
};

}  // namespace

HENHMETAFILE SetWinMetaFileBits(UINT size, const BYTE* bytes, HDC, const METAFILEPICT*) {
  std::span<const BYTE> all(bytes, size);
  if (RecordReader(all).at<DWORD>(0) == kPlaceableSignature)
    all = all.subspan(std::min(kPlaceableHead, all.size()));
  const RecordReader head(all);
  // The head gives its own length in words, 9 for these 18 bytes.
  if (head.size() < kOldPictureHead || head.at<WORD>(0) > 2 || head.at<WORD>(2) != kOldPictureHead / 2)
    return nullptr;
  if (HENHMETAFILE embedded = makePicture(embeddedPicture(all))) return embedded;
  const HDC context = CreateEnhMetaFileW(nullptr, nullptr, nullptr, nullptr);
  {
    // The block ends the player, and with it its hold on the context, before the metafile is
    // closed.
    OldPicturePlayer player(context);
    walk(all, [&](const OldRecord& record) { player.play(record); });
  }
  return CloseEnhMetaFile(context);
}
