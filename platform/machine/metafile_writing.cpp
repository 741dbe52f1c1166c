/*
 * Records what is drawn on a picture context and turns it into the bytes of an enhanced metafile.
 * The context gathers its elements in device pixels until CloseEnhMetaFile gives them to
 * PictureWriter. This converts them back into the units of the context's mapping, writes records
 * for each element and the objects it needs, and adds up their bounds. The header comes first in
 * the bytes but is filled in last, as it holds the totals.
 */
#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <numeric>

#include "platform/machine/device_context.h"
#include "platform/machine/dib.h"
#include "platform/machine/font_record.h"
#include "platform/machine/ledger.h"
#include "platform/machine/letter_widths.h"
#include "platform/machine/machine.h"
#include "platform/machine/metafiles.h"
#include "strings/utf16.h"

namespace {

constexpr const wchar_t* kPictureContext = L"context of a picture";
constexpr double kHundredthsPerPixel = 2540.0 / 96;

// Passed around as a plain HDC and cast back by CloseEnhMetaFile, which must therefore only get
// contexts from CreateEnhMetaFileW.
struct PictureContext : HDC__ {
  std::optional<RECT> frame;
};

struct Bounds {
  void add(Drawn::Point point) {
    left = std::min(left, point.x), right = std::max(right, point.x);
    top = std::min(top, point.y), bottom = std::max(bottom, point.y);
  }
  bool isEmpty() const { return left > right; }

  // The sides start the wrong way round, so the first point sets all four, and until then isEmpty
  // holds.
  double left = std::numeric_limits<double>::max(), top = left;
  double right = -left, bottom = -left;
};

LONG rounded(double value) {
  // The limits come before the conversion, since a number outside the range of LONG has no proper
  // result there.
  return static_cast<LONG>(std::llround(
      std::clamp<double>(value, std::numeric_limits<LONG>::min(), std::numeric_limits<LONG>::max())));
}

RECT rounded(const Bounds& bounds) {
  // The right and bottom edges belong to a metafile's bounds, so even 0, 0, 0, 0 would hold a
  // pixel; -1 marks them as empty.
  if (bounds.isEmpty()) return {0, 0, -1, -1};
  return {rounded(bounds.left), rounded(bounds.top), rounded(bounds.right), rounded(bounds.bottom)};
}

// Writes what was drawn on the device, in the units in which it was drawn.
class PictureWriter {
 public:
  explicit PictureWriter(const PictureContext& context) : mapping_(context.mapping) {
    const Drawn::Point origin = page({0, 0}), next = page({1, 1});
    // Takes the size of one pixel in units, as the geometric mean of both directions, for pen
    // widths and text heights. A window of 200 by 200 on a viewport of 100 by 100 gives 2.
    unitsPerPixel_ = std::sqrt(std::abs((next.x - origin.x) * (next.y - origin.y)));
    writer_.fill(kHeader);
    // The fixed modes ignore extents that are set, so all but MM_TEXT are written as
    // MM_ANISOTROPIC with their extents spelled out. The mode has to come before the extents for
    // the same reason.
    add(EMR_SETMAPMODE, mapping_.mode == MM_TEXT ? MM_TEXT : MM_ANISOTROPIC);
    add(EMR_SETWINDOWORGEX, mapping_.windowOrigin);
    add(EMR_SETVIEWPORTORGEX, mapping_.viewportOrigin);
    if (mapping_.mode != MM_TEXT) {
      add(EMR_SETWINDOWEXTEX, mapping_.window);
      add(EMR_SETVIEWPORTEXTEX, mapping_.viewport);
    }
    add(EMR_SETBKMODE, TRANSPARENT);
    for (const Drawn& element : context.drawn) write(element);
    // No palette entries, the offset 16 where they would begin, and the record's own size again: 8
    // bytes of type and size and three numbers of 4 make 20.
    add(EMR_EOF, 0, 16, 20);
    writeHeader(context.frame);
  }

  std::vector<BYTE> take() { return std::move(writer_.bytes); }

 private:
  static constexpr std::size_t kHeader = 108;
  static constexpr WORD kPlaces = 8;  // for objects, the first of which stands for the picture

  // Undoes the mapping from units to device pixels. It stays in floating point so that only the
  // finished coordinates are rounded.
  Drawn::Point page(Drawn::Point device) const {
    return {(device.x - mapping_.viewportOrigin.x) * mapping_.window.cx / mapping_.viewport.cx +
                mapping_.windowOrigin.x,
            (device.y - mapping_.viewportOrigin.y) * mapping_.window.cy / mapping_.viewport.cy +
                mapping_.windowOrigin.y};
  }
  POINT unit(Drawn::Point device) const {
    const Drawn::Point point = page(device);
    return {rounded(point.x), rounded(point.y)};
  }

  template <typename... Values>
  void add(DWORD type, const Values&... values) {
    const DWORD size = 8 + static_cast<DWORD>((sizeof values + ... + 0));
    writer_.put(type, size, values...);
    ++records_;
  }

  // An object that is in use until another one of its kind is needed. Each kind has two places, since an
  // object can't be deleted before the next one is in use.
  template <typename... Values>
  void select(DWORD creating, const Values&... values) {
    InUse& now = inUse_[creating];
    RecordWriter object;
    object.put(values...);
    if (object.bytes == now.bytes) return;
    // The new kind is already in the map when its size is read, so the first kind gets place 2,
    // the second 4 and the third 6. From then on the last bit flips, as from 2 to 3 and back.
    // Pens, brushes and fonts thus use places 2 to 7, which fits kPlaces; a fourth kind would need
    // more.
    const DWORD before = std::exchange(now.place, now.place ? now.place ^ 1 : 2 * DWORD(inUse_.size()));
    now.bytes = std::move(object.bytes);
    add(creating, now.place, values...);
    add(EMR_SELECTOBJECT, now.place);
    if (before) add(EMR_DELETEOBJECT, before);
  }

  void writePoints(DWORD type, const Drawn& element) {
    Bounds bounds;
    for (const Drawn::Point& point : element.points) bounds.add(point);
    const auto count = static_cast<DWORD>(element.points.size());
    // Type, size, four bounds and the count take 28 bytes, and each point takes 8.
    writer_.put(type, DWORD{28 + 8 * count}, rounded(bounds), count);
    for (const Drawn::Point& point : element.points) writer_.put(unit(point));
    ++records_;
    note(bounds);
  }

  void write(const Drawn& element) {
    if (element.shape == Drawn::Line) {
      select(EMR_CREATEPEN, element.penStyle, POINT{rounded(element.penWidth * unitsPerPixel_), 0},
             element.color);
      writePoints(EMR_POLYLINE, element);
    } else if (element.shape == Drawn::Area) {
      // A polygon is outlined with the pen in use, so an area needs an empty pen or it would get
      // the outline of the last line drawn.
      select(EMR_CREATEPEN, PS_NULL, POINT{}, COLORREF{0});
      select(EMR_CREATEBRUSHINDIRECT, BS_SOLID, element.color, 0);
      writePoints(EMR_POLYGON, element);
    } else if (element.shape == Drawn::Pixel) {
      Bounds bounds;
      bounds.add(element.points.front());
      add(EMR_SETPIXELV, unit(element.points.front()), element.color);
      note(bounds);
    } else if (element.shape == Drawn::Text) {
      writeText(element);
    } else if (element.shape == Drawn::Picture) {
      writePicture(element);
    }
  }

  void writePicture(const Drawn& element) {
    // The fixed part of the record is 80 bytes long; the info header follows it directly, and then
    // the bits. drawBitmap finds both by the offsets written here.
    constexpr DWORD kStart = 80, kInfo = sizeof(BITMAPINFOHEADER);
    const Drawn::Point &corner = element.points.front(), &opposite = element.points.back();
    Bounds bounds;
    bounds.add(corner);
    bounds.add(opposite);
    const POINT from = unit(corner), to = unit(opposite);
    const std::vector<BYTE> bitmap = makeDib(element.pixels);
    const auto size = static_cast<DWORD>(bitmap.size());
    writer_.put(DWORD{EMR_STRETCHDIBITS}, kStart + size, rounded(bounds), from, POINT{},
                SIZE{element.pixels.width, element.pixels.height}, kStart, kInfo, kStart + kInfo,
                size - kInfo, DWORD{DIB_RGB_COLORS}, SRCCOPY, SIZE{to.x - from.x, to.y - from.y});
    writer_.bytes.insert(writer_.bytes.end(), bitmap.begin(), bitmap.end());
    ++records_;
    note(bounds);
  }

  void writeText(const Drawn& element) {
    constexpr std::size_t kFontRest = 320 - FontRecord::kSize;  // its full name and style, and its look again
    LOGFONTW font = element.font;
    // The height is set before select compares the fonts, so texts that differ only in size get
    // fonts of their own.
    font.lfHeight = rounded(element.textHeight * unitsPerPixel_);
    select(EMR_EXTCREATEFONTINDIRECTW, FontRecord(font), std::array<BYTE, kFontRest>{});
    add(EMR_SETTEXTCOLOR, element.color);

    const std::u16string text = text::toUtf16(element.text);
    const Drawn::Point corner = element.points.front();
    const double height = std::abs(element.textHeight);
    // Texts of one size have bounds of one height, wherever they stand.
    const Drawn::Point pixel{std::round(corner.x), std::round(corner.y)};
    Bounds bounds;
    bounds.add(pixel);
    const std::vector<double> steps = stepsOf(element, height);
    // Corner and height are rounded apart. With a height of 12.3, a text at 10.4 would otherwise
    // reach from 10 to 23, but one at 10.0 only from 10 to 22.
    bounds.add({pixel.x + std::accumulate(steps.begin(), steps.end(), 0.0), pixel.y + std::round(height)});
    const auto count = static_cast<DWORD>(text.size());
    // Rounds the text up to a multiple of 4 bytes, so that the distances behind it are aligned: 3
    // units are 6 bytes and padded to 8. The fixed part before the text is 76 bytes.
    const DWORD padded = (count + 1) / 2 * 4, start = 76;
    writer_.put(DWORD{EMR_EXTTEXTOUTW}, DWORD{start + padded + 4 * count}, rounded(bounds), GM_ADVANCED, 1.0F,
                1.0F, unit(corner), count, start, DWORD{0}, RECT{0, 0, -1, -1}, DWORD{start + padded});
    for (const char16_t unit : text) writer_.put(unit);
    writer_.fill(padded - 2 * count);
    // How far one character stands from the next.
    for (const double step : steps) writer_.put(rounded(step * unitsPerPixel_));
    ++records_;
    note(bounds);
  }

  // From unit to unit, in pixels.
  static std::vector<double> stepsOf(const Drawn& element, double height) {
    std::vector<double> steps;
    for (const wchar_t& letter : element.text) {
      steps.push_back(letterWidth(letter, element.font) * height);
      // The record needs one distance for each UTF-16 unit. A character that takes two units gets
      // its whole width on the first and 0 on the second.
      steps.resize(steps.size() + text::toUtf16({&letter, 1}).size() - 1);
    }
    return steps;
  }

  void note(const Bounds& bounds) {
    all_.add({bounds.left, bounds.top});
    all_.add({bounds.right, bounds.bottom});
  }

  // Must run after all other records, as it writes the final size, their number plus one for the
  // header itself, and the bounds. Without a frame from the caller, the bounds of what was drawn
  // serve as one, in hundredths of a millimetre.
  void writeHeader(const std::optional<RECT>& frame) {
    const auto hundredths = [](double pixels) { return rounded(pixels * kHundredthsPerPixel); };
    const RECT drawn = all_.isEmpty() ? RECT{0, 0, -1, -1}
                                      : RECT{hundredths(all_.left), hundredths(all_.top),
                                             hundredths(all_.right), hundredths(all_.bottom)};
    // 1920 pixels on 508 millimetres make 96 to the inch, the same density that
    // kHundredthsPerPixel uses.
    constexpr SIZE kScreen{1920, 1080}, kMillimetres{508, 286};
    RecordWriter header;
    header.put(DWORD{EMR_HEADER}, DWORD{kHeader}, rounded(all_), frame.value_or(drawn), kPictureSignature,
               DWORD{0x10000}, static_cast<DWORD>(writer_.bytes.size()), records_ + 1, kPlaces, WORD{0},
               DWORD{0}, DWORD{0}, DWORD{0}, kScreen, kMillimetres, DWORD{0}, DWORD{0}, DWORD{0},
               SIZE{kMillimetres.cx * 1000, kMillimetres.cy * 1000});
    // Overwrites the bytes that the constructor has reserved, so header must come to exactly
    // kHeader bytes.
    std::copy(header.bytes.begin(), header.bytes.end(), writer_.bytes.begin());
  }

  const Mapping mapping_;
  double unitsPerPixel_ = 1;
  RecordWriter writer_;
  DWORD records_ = 0;
  struct InUse {
    std::vector<BYTE> bytes;  // as it was made
    DWORD place = 0;
  };
  std::map<DWORD, InUse> inUse_;  // by the records that make them
  Bounds all_;
};

}  // namespace

// Only the frame is used of the arguments. The picture stays in memory, and CloseEnhMetaFile must
// end the context to free it.
HDC CreateEnhMetaFileW(HDC, LPCWSTR, const RECT* frame, LPCWSTR) {
  auto* context = new PictureContext;
  if (frame) context->frame = *frame;
  Machine::current().ledger.take(kPictureContext);
  return context;
}

HENHMETAFILE CloseEnhMetaFile(HDC context) {
  if (!context) return nullptr;
  // Owns the context from here on, so it is freed on return, after the writer has read it. The
  // handle can't be used again.
  const std::unique_ptr<PictureContext> ended(static_cast<PictureContext*>(context));
  Machine::current().ledger.give(kPictureContext);
  return makePicture(PictureWriter(*ended).take());
}
