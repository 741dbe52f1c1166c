/*
 * Plays enhanced metafiles, which are byte strings of records, onto device contexts.
 * EnumEnhMetaFile walks the records, checks their sizes and hands each to a callback;
 * PlayEnhMetaFileRecord then sorts it into objects, settings or drawing. Objects live in a table
 * that the records address by number, and settings change the context that later records draw on.
 * PlayEnhMetaFile plays into a context of its own first and then scales the drawn elements into
 * the place asked for.
 */
#include <algorithm>
#include <cmath>

#include "platform/machine/device_context.h"
#include "platform/machine/dib.h"
#include "platform/machine/font_record.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/metafiles.h"

namespace {

constexpr const wchar_t* kPlayedPicture = L"enhanced picture";
constexpr std::size_t kMostSaved = 4096;  // states; more are damage

// Gives a context back as it was, whatever a picture does with it.
class KeptContext {
 public:
  // SaveDC pushes the present state, which is taken off the stack again and kept in original_. The
  // caller's own saved states are set aside too, so that a picture can only restore what it has
  // saved itself.
  explicit KeptContext(HDC context) : context_(context) {
    SaveDC(context);
    original_ = context->saved.back();
    context->saved.pop_back();
    saved_ = std::exchange(context->saved, {});
  }
  ~KeptContext() {
    // With the original at the front, it is the first saved state, which restore(1) brings back
    // however many states the picture has left above it. Only then may the caller's stack return.
    context_->saved.insert(context_->saved.begin(), original_);
    context_->restore(1);
    context_->saved = std::move(saved_);
  }
  KeptContext(const KeptContext&) = delete;
  KeptContext& operator=(const KeptContext&) = delete;

 private:
  HDC context_;
  DeviceState original_;
  std::vector<DeviceState> saved_;
};

// Deletes what a picture has made and left.
class PictureObjects {
 public:
  explicit PictureObjects(std::size_t count) : all(count) {}
  ~PictureObjects() { std::for_each(all.begin(), all.end(), DeleteObject); }
  PictureObjects(const PictureObjects&) = delete;
  PictureObjects& operator=(const PictureObjects&) = delete;

  std::vector<HGDIOBJ> all;
};

void setTransform(HDC context, const XFORM& transform) {
  // One infinite or undefined part drops the whole transform, and the earlier one stays in force.
  for (const float part :
       {transform.eM11, transform.eM12, transform.eM21, transform.eM22, transform.eDx, transform.eDy})
    if (!std::isfinite(part)) return;
  // SetWorldTransform works only in the advanced graphics mode.
  SetGraphicsMode(context, GM_ADVANCED);
  SetWorldTransform(context, &transform);
}

void modifyTransform(HDC context, const ENHMETARECORD& record) {
  enum { Identity = 1, Before = 2, After = 3 };
  const XFORM change = transformOf(record);
  // The mode follows the six floats of the matrix, which take up bytes 8 to 31. In a product the
  // left factor acts on a point first, so Before puts the change ahead of the present transform
  // and After behind it.
  switch (readerOf(record).at(32)) {
    case Identity:
      return setTransform(context, {});
    case Before:
      return setTransform(context, product(change, context->transform));
    case After:
      return setTransform(context, product(context->transform, change));
  }
}

void drawFigures(HDC context, const RecordPoints& points, bool areClosed) {
  std::span<const POINT> rest = points.all;
  // The figures lie one after the other in a single list: counts of 3 and 4 take points 0 to 2 and
  // 3 to 6. pointsOf gives exactly as many points as the counts add up to, so first and subspan
  // stay within the list.
  for (const std::size_t count : points.figures) {
    drawFigure(context, rest.first(count), areClosed);
    rest = rest.subspan(count);
  }
}

void drawText(HDC context, const ENHMETARECORD& head) {
  const RecordReader record = readerOf(head);
  const std::wstring text = textOf(head);
  TextOutW(context, record.at(36), record.at(40), text.data(), static_cast<int>(text.size()));
}

void drawRectangle(HDC context, const RecordReader& record) {
  const LONG left = record.at(8), top = record.at(12), right = record.at(16), bottom = record.at(20);
  const POINT corners[] = {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
  drawFigure(context, corners, true);
}

void drawBitmap(HDC context, const RecordReader& record) {
  const std::size_t info = record.at<DWORD>(48), bits = record.at<DWORD>(56);
  // Both offsets count from the start of the record. The unsigned subtractions below would wrap if
  // the bits began before the info or beyond the end of the record.
  if (info > bits || bits > record.size()) return;
  const LONG x = record.at(24), y = record.at(28);
  if (auto pixels = readDib(record.part(info, record.size() - info), bits - info))
    drawPicture(context, {x, y, x + record.at(72), y + record.at(76)}, std::move(*pixels));
}

HGDIOBJ make(const ENHMETARECORD& head) {
  const RecordReader record = readerOf(head);
  switch (head.iType) {
    case EMR_CREATEPEN:
      return CreatePen(record.at(12), record.at(16), record.at<DWORD>(24));
    case EMR_EXTCREATEPEN:
      // The low four bits of an extended style hold the line style; the bits above them, for ends,
      // joins and the type of pen, are dropped.
      return CreatePen(record.at(28) & 0xF, record.at(32), record.at<DWORD>(40));
    case EMR_CREATEBRUSHINDIRECT:
      // Every style but BS_NULL becomes a solid brush of the record's colour.
      return makeTool(
          {.kind = HGDIOBJ__::Brush, .color = record.at<DWORD>(16), .isHollow = record.at(12) == BS_NULL});
    default: {
      const LOGFONTW font = FontRecord::read(record, 12);
      return CreateFontIndirectW(&font);
    }
  }
}

// The top bit marks a stock object, so 0x80000005 asks GetStockObject for number 5. Other numbers
// are places in the table; place 0 stands for the picture itself and, like those past the end,
// gives null.
HGDIOBJ objectAt(DWORD number, HANDLETABLE* objects, UINT count) {
  constexpr DWORD kStock = 0x80000000;
  if (number & kStock) return GetStockObject(static_cast<int>(number & ~kStock));
  return number > 0 && number < count ? objects[number] : nullptr;
}

void useObject(HDC context, HANDLETABLE* objects, const ENHMETARECORD& record, UINT count) {
  const auto number = readerOf(record).at<DWORD>(8);
  if (record.iType == EMR_SELECTOBJECT) {
    SelectObject(context, objectAt(number, objects, count));
  } else if (number > 0 && number < count) {
    // What is in use stays until its place is needed or the picture ends.
    if (HGDIOBJ& place = objects[number]; DeleteObject(place)) place = nullptr;
  }
}

void makeObject(HANDLETABLE* objects, const ENHMETARECORD& record, UINT count) {
  const auto number = readerOf(record).at<DWORD>(8);
  if (number == 0 || number >= count) return;
  HGDIOBJ& place = objects[number];
  // An old object that can't be deleted keeps its place and the new one isn't made. Overwriting
  // the place would lose the only handle by which PictureObjects deletes the old one at the end.
  if (!place || DeleteObject(place)) place = make(record);
}

// The numbers that a record starts with.
bool playSetting(HDC context, const ENHMETARECORD& head) {
  const RecordReader record = readerOf(head);
  const LONG x = record.at(8), y = record.at(12);
  // The comma drops what each call returns: true means that the record is a setting, not that the
  // setting succeeded. This keeps PlayEnhMetaFileRecord from trying it as a drawing.
  switch (head.iType) {
    case EMR_SETWINDOWEXTEX:
      return SetWindowExtEx(context, x, y, nullptr), true;
    case EMR_SETWINDOWORGEX:
      return SetWindowOrgEx(context, x, y, nullptr), true;
    case EMR_SETVIEWPORTEXTEX:
      return SetViewportExtEx(context, x, y, nullptr), true;
    case EMR_SETVIEWPORTORGEX:
      return SetViewportOrgEx(context, x, y, nullptr), true;
    case EMR_SETMAPMODE:
      return SetMapMode(context, x), true;
    case EMR_SETBKMODE:
      return SetBkMode(context, x), true;
    case EMR_SETTEXTCOLOR:
      return SetTextColor(context, static_cast<COLORREF>(x)), true;
    case EMR_SETBKCOLOR:
      return SetBkColor(context, static_cast<COLORREF>(x)), true;
    case EMR_SETWORLDTRANSFORM:
      return setTransform(context, transformOf(head)), true;
    case EMR_MODIFYWORLDTRANSFORM:
      return modifyTransform(context, head), true;
    case EMR_SAVEDC:
      return context->saved.size() < kMostSaved && SaveDC(context), true;
    case EMR_RESTOREDC:
      // Only relative numbers count, where -1 is the state saved last. A number such as -5000 is
      // raised to -4096, the most states that a picture can have saved.
      return x < 0 && RestoreDC(context, std::max(x, -LONG{kMostSaved})), true;
  }
  return false;
}

void playDrawing(HDC context, const ENHMETARECORD& head) {
  const RecordReader record = readerOf(head);
  switch (head.iType) {
    case EMR_POLYBEZIER:
    case EMR_POLYLINE:
    case EMR_POLYPOLYLINE:
    case EMR_POLYBEZIER16:
    case EMR_POLYLINE16:
    case EMR_POLYPOLYLINE16:
      return drawFigures(context, pointsOf(head), false);
    case EMR_POLYGON:
    case EMR_POLYPOLYGON:
    case EMR_POLYGON16:
    case EMR_POLYPOLYGON16:
      return drawFigures(context, pointsOf(head), true);
    case EMR_POLYBEZIERTO:
    case EMR_POLYLINETO:
    case EMR_POLYBEZIERTO16:
    case EMR_POLYLINETO16:
      // These records begin at the current position and leave it at their last point, as LineTo
      // does, while drawFigure puts it back.
      for (const POINT& point : pointsOf(head).all) LineTo(context, point.x, point.y);
      return;
    case EMR_MOVETOEX:
      MoveToEx(context, record.at(8), record.at(12), nullptr);
      return;
    case EMR_LINETO:
      LineTo(context, record.at(8), record.at(12));
      return;
    case EMR_SETPIXELV:
      SetPixel(context, record.at(8), record.at(12), record.at<DWORD>(16));
      return;
    case EMR_RECTANGLE:
      return drawRectangle(context, record);
    case EMR_STRETCHDIBITS:
      return drawBitmap(context, record);
    case EMR_EXTTEXTOUTA:
    case EMR_EXTTEXTOUTW:
      return drawText(context, head);
  }
}

}  // namespace

void drawFigure(HDC context, std::span<const POINT> points, bool isClosed) {
  if (isClosed) {
    Polygon(context, points.data(), static_cast<int>(points.size()));
    return;
  }
  if (points.empty()) return;
  // A polyline neither starts from the current position nor moves it, but MoveToEx and LineTo do,
  // so the position is kept here and put back at the end.
  const POINT position = context->position;
  MoveToEx(context, points[0].x, points[0].y, nullptr);
  for (const POINT& point : points.subspan(1)) LineTo(context, point.x, point.y);
  context->position = position;
}

void drawPicture(HDC context, const RECT& place, Pixels pixels) {
  // The pixels of all pictures on one context share a limit. Comparing with what is left of it,
  // rather than adding first, can't overflow, and since a picture that is too big is skipped
  // whole, the count doesn't pass kMostPixels here.
  if (pixels.all.size() > kMostPixels - context->pixelsDrawn) return;
  context->pixelsDrawn += pixels.all.size();
  const Drawn::Point corner = context->toDevice(place.left, place.top),
                     opposite = context->toDevice(place.right, place.bottom);
  context->add({Drawn::Picture, 0, {corner, opposite}, L"", std::move(pixels)});
}

// Takes over the bytes if they start with a plausible header, and gives null for others. The
// ledger entry is taken only after that check, and DeleteEnhMetaFile gives it back, so each
// picture must be deleted once.
HENHMETAFILE makePicture(std::vector<BYTE> bytes) {
  constexpr std::size_t kShortestHeader = 88;
  const RecordReader header(bytes);
  if (header.size() < kShortestHeader || header.at(0) != EMR_HEADER ||
      header.at<DWORD>(40) != kPictureSignature)
    return nullptr;
  Machine::current().ledger.take(kPlayedPicture);
  return new HENHMETAFILE__{std::move(bytes)};
}

BOOL DeleteEnhMetaFile(HENHMETAFILE picture) {
  if (!picture) return FALSE;
  Machine::current().ledger.give(kPlayedPicture);
  delete picture;
  return TRUE;
}

// A call without a buffer asks for the size. A buffer that is too small gets nothing written and
// the answer 0.
UINT GetEnhMetaFileBits(HENHMETAFILE picture, UINT size, BYTE* bytes) {
  const std::size_t all = picture->bytes.size();
  if (!bytes) return static_cast<UINT>(all);
  if (size < all) return 0;
  std::copy(picture->bytes.begin(), picture->bytes.end(), bytes);
  return static_cast<UINT>(all);
}

HENHMETAFILE SetEnhMetaFileBits(UINT size, const BYTE* bytes) { return makePicture({bytes, bytes + size}); }

RECT EnhMetaFileFrame(HENHMETAFILE picture) { return RecordReader(picture->bytes).at<RECT>(24); }

BOOL EnumEnhMetaFile(HDC context, HENHMETAFILE picture, ENHMFENUMPROC procedure, LPARAM data) {
  const std::vector<BYTE>& bytes = picture->bytes;
  const RecordReader all(bytes);
  // The header tells how many places the table needs. At least one is made, since place 0 stands
  // for the picture. The table is declared before kept and so destroyed after it, when the context
  // no longer has the picture's objects in use.
  PictureObjects objects(std::max<std::size_t>(all.at<WORD>(56), 1));
  const KeptContext kept(context);
  for (std::size_t place = 0; all.has(place, 1, sizeof(ENHMETARECORD));) {
    const auto size = all.at<DWORD>(place + 4);
    // The smallest size makes sure that the loop moves on, the multiple of 4 keeps the next record
    // aligned for the cast below, and the last test keeps the record within the bytes.
    if (size < sizeof(ENHMETARECORD) || size % 4 != 0 || !all.has(place, size, 1)) return FALSE;
    const auto* record = reinterpret_cast<const ENHMETARECORD*>(bytes.data() + place);
    if (!procedure(context, objects.all.data(), record, static_cast<int>(objects.all.size()), data))
      return FALSE;
    if (record->iType == EMR_EOF) return TRUE;
    place += size;
  }
  // The bytes have run out without an EMR_EOF record, so the picture isn't whole.
  return FALSE;
}

BOOL PlayEnhMetaFileRecord(HDC context, HANDLETABLE* objects, const ENHMETARECORD* record, UINT objectCount) {
  switch (record->iType) {
    case EMR_CREATEPEN:
    case EMR_EXTCREATEPEN:
    case EMR_CREATEBRUSHINDIRECT:
    case EMR_EXTCREATEFONTINDIRECTW:
      makeObject(objects, *record, objectCount);
      break;
    case EMR_SELECTOBJECT:
    case EMR_DELETEOBJECT:
      useObject(context, objects, *record, objectCount);
      break;
    default:
      // Records of a type that neither function knows are passed over, and the answer is still
      // TRUE.
      if (!playSetting(context, *record)) playDrawing(context, *record);
  }
  return TRUE;
}

BOOL PlayEnhMetaFile(HDC context, HENHMETAFILE picture, const RECT* place) {
  // The frame is in hundredths of a millimetre, 2540 to the inch, and the context counts 96 pixels
  // to the inch.
  constexpr double kPixelsPerHundredth = 96.0 / 2540;
  const RECT frame = EnhMetaFileFrame(picture);
  const double width = (double(frame.right) - frame.left) * kPixelsPerHundredth,
               height = (double(frame.bottom) - frame.top) * kPixelsPerHundredth;
  if (width <= 0 || height <= 0) return FALSE;
  HDC__ played;
  const BOOL isWhole = EnumEnhMetaFile(
      &played, picture,
      [](HDC to, HANDLETABLE* objects, const ENHMETARECORD* record, int count, LPARAM) -> int {
        return PlayEnhMetaFileRecord(to, objects, record, static_cast<UINT>(count));
      },
      0);
  const Drawn::Point corner = context->toDevice(place->left, place->top),
                     opposite = context->toDevice(place->right, place->bottom);
  // A frame 2540 wide makes 96 pixels; on a place 192 pixels wide scaleX is 2, and a point 48
  // pixels into the frame lands 96 pixels from the corner. Heights of text and widths of pens have
  // a single number, so they get the geometric mean: 4 for scales of 2 and 8.
  const double scaleX = (opposite.x - corner.x) / width, scaleY = (opposite.y - corner.y) / height;
  const double scale = std::sqrt(std::abs(scaleX * scaleY));
  for (Drawn& element : played.drawn) {
    for (Drawn::Point& point : element.points)
      point = {corner.x + (point.x - frame.left * kPixelsPerHundredth) * scaleX,
               corner.y + (point.y - frame.top * kPixelsPerHundredth) * scaleY};
    element.textHeight *= scale;
    element.font.lfHeight = static_cast<LONG>(std::lround(element.textHeight));
    // A thin line in a much reduced picture would round to a width of 0, so 1 is the least.
    element.penWidth = std::max(1, static_cast<int>(std::lround(element.penWidth * scale)));
    context->add(std::move(element));
  }
  // Even if a record was damaged, what was drawn before it is already on the context; only the
  // answer tells.
  return isWhole;
}

HGDIOBJ GetCurrentObject(HDC context, UINT kind) {
  return kind == OBJ_PEN ? context->pen : kind == OBJ_BRUSH ? context->brush : context->font;
}

BOOL GetPenDescription(HPEN pen, LOGPEN* description) {
  if (!pen || pen->kind != HGDIOBJ__::Pen) return FALSE;
  *description = {pen->style, {pen->width, 0}, pen->color};
  return TRUE;
}

BOOL GetBrushDescription(HBRUSH brush, LOGBRUSH* description) {
  if (!brush || brush->kind != HGDIOBJ__::Brush) return FALSE;
  *description = {brush->isHollow ? BS_NULL : BS_SOLID, brush->color};
  return TRUE;
}

COLORREF GetTextColor(HDC context) { return context->textColor; }
