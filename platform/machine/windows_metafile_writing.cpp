/*
 * Turns an enhanced metafile into the older Windows form. GdipEmfToWmfBits plays the picture into
 * a context in memory, then hands each element drawn there to OldPictureWriter, which appends one
 * or more records to a single buffer. Pens, brushes and fonts are created as the elements need
 * them, and a number is given to each. The head at the front is filled in last, by take, because
 * the total size and the longest record are not known sooner; take also moves the buffer out, so
 * it ends the use of a writer.
 */
#include <algorithm>
#include <cmath>
#include <map>

#include "platform/machine/device_context.h"
#include "platform/machine/dib.h"
#include "platform/machine/letter_widths.h"
#include "platform/machine/metafiles.h"
#include "platform/machine/windows_metafile_records.h"
#include "strings/characters.h"
#include "win/rich_edit.h"

namespace {

// Limits before it rounds, so that a large value stays at the edge instead of wrapping: 40000
// becomes 32767, and 2.6 becomes 3.
short word(double value) { return static_cast<short>(std::lround(std::clamp(value, -32768.0, 32767.0))); }

class OldPictureWriter {
 public:
  // Keeps room for the head, which take copies over these bytes.
  OldPictureWriter() { writer_.fill(kOldPictureHead); }

  void start(int mappingMode, SIZE window) {
    add(kSetMapMode, static_cast<WORD>(mappingMode));
    add(kSetWindowOrigin, short{0}, short{0});
    // These records store the vertical value before the horizontal one, hence cy first.
    add(kSetWindowExtent, word(window.cy), word(window.cx));
  }

  // For programs that know it; the others leave it out.
  void embed(std::span<const BYTE> picture) {
    constexpr std::size_t kPiece = 8192;
    // Rounded up: 20000 bytes make 3 pieces, of 8192, 8192 and 3616 bytes.
    const auto pieces = static_cast<DWORD>((picture.size() + kPiece - 1) / kPiece);
    for (std::size_t start = 0; start < picture.size(); start += kPiece) {
      const auto piece = picture.subspan(start, std::min(kPiece, picture.size() - start));
      const auto length = static_cast<DWORD>(piece.size());
      RecordWriter values;
      // The nine values between the byte count and the piece take 34 bytes. With 6 bytes of record
      // head and the two words in front, the piece starts at byte 44, which is kPieceStart for the
      // reader. For 20000 bytes, the amount still to come falls from 11808 to 3616 to 0.
      values.put(kCommentEscape, static_cast<WORD>(34 + length), kCommentSignature, DWORD{1}, DWORD{0x10000},
                 WORD{0}, DWORD{0}, pieces, length, static_cast<DWORD>(picture.size() - start - length),
                 static_cast<DWORD>(picture.size()));
      values.bytes.insert(values.bytes.end(), piece.begin(), piece.end());
      addRecord(kEscape, values);
    }
  }

  void write(const Drawn& element) {
    switch (element.shape) {
      case Drawn::Line:
        select(kCreatePen, static_cast<WORD>(element.penStyle), word(element.penWidth), short{0},
               element.color);
        return writePoints(kPolyline, element);
      case Drawn::Area:
        // The null pen keeps the polygon from getting an outline, which would otherwise be drawn
        // with the pen of the last line.
        select(kCreatePen, WORD{PS_NULL}, short{0}, short{0}, DWORD{0});
        select(kCreateBrush, WORD{BS_SOLID}, element.color, WORD{0});
        return writePoints(kPolygon, element);
      case Drawn::Pixel:
        return add(kSetPixel, element.color, word(element.points[0].y), word(element.points[0].x));
      case Drawn::Text:
        return writeText(element);
      case Drawn::Picture:
        return writePicture(element);
      default:
        return;
    }
  }

  std::vector<BYTE> take() {
    add(kEnd);
    RecordWriter head;
    // Sizes are in words and include the head itself. Two objects for each kind leave room for the
    // moment when a new one exists beside the one it replaces.
    head.put(WORD{1}, WORD{9}, WORD{0x300}, static_cast<DWORD>(writer_.bytes.size() / 2),
             static_cast<WORD>(2 * inUse_.size()), longest_, WORD{0});
    std::copy(head.bytes.begin(), head.bytes.end(), writer_.bytes.begin());
    return std::move(writer_.bytes);
  }

 private:
  template <typename... Values>
  void add(OldRecordFunction function, const Values&... values) {
    RecordWriter all;
    all.put(values...);
    addRecord(function, all);
  }

  void addRecord(OldRecordFunction function, const RecordWriter& values) {
    // Records must fill whole words. With 5 bytes of values, one byte is added and the size is (6
    // + 5 + 1) / 2 = 6 words, where 6 bytes are the size and function.
    const std::size_t odd = values.bytes.size() % 2;
    const auto words = static_cast<DWORD>((6 + values.bytes.size() + odd) / 2);
    writer_.put(words, static_cast<WORD>(function));
    writer_.bytes.insert(writer_.bytes.end(), values.bytes.begin(), values.bytes.end());
    writer_.fill(odd);
    longest_ = std::max(longest_, words);
  }

  template <typename... Values>
  void select(OldRecordFunction creating, const Values&... values) {
    RecordWriter object;
    object.put(values...);
    selectObject(creating, std::move(object));
  }

  // New objects take the first free number, so that one of each kind is made before the last one goes.
  void selectObject(OldRecordFunction creating, RecordWriter object) {
    InUse& now = inUse_[creating];
    // An object with the same bytes is still selected, so consecutive lines with one pen share a
    // single create record.
    if (object.bytes == now.bytes) return;
    // A first pen gets 0. A second pen gets 1 while 0 is still taken, then 0 is deleted, and a
    // brush made next gets 0. The reader fills its slots by the same rule, so both must change
    // together.
    const auto free = static_cast<WORD>(std::find(taken_.begin(), taken_.end(), false) - taken_.begin());
    if (free == taken_.size()) taken_.push_back(true);
    taken_[free] = true;
    addRecord(creating, object);
    add(kSelectObject, free);
    // Empty bytes mean that no object of this kind was made yet. The old one is deleted after the
    // new one is selected, so it is no longer in use.
    if (!now.bytes.empty()) {
      add(kDeleteObject, now.number);
      taken_[now.number] = false;
    }
    now = {std::move(object.bytes), free};
  }

  void writePoints(OldRecordFunction function, const Drawn& element) {
    // Points beyond this number are dropped, as the count has to fit its word.
    constexpr std::size_t kMost = 32767;
    RecordWriter values;
    const std::size_t count = std::min(element.points.size(), kMost);
    values.put(static_cast<WORD>(count));
    for (std::size_t i = 0; i < count; ++i) values.put(word(element.points[i].x), word(element.points[i].y));
    addRecord(function, values);
  }

  void writeText(const Drawn& element) {
    constexpr BYTE kSystemCharset = 1;
    const LOGFONTW& font = element.font;
    RecordWriter object;
    object.put(word(element.textHeight), short{0}, word(font.lfEscapement), word(font.lfOrientation),
               word(font.lfWeight), font.lfItalic, font.lfUnderline, font.lfStrikeOut, kSystemCharset,
               font.lfOutPrecision, font.lfClipPrecision, font.lfQuality, font.lfPitchAndFamily);
    std::string face = text::toAnsi(font.lfFaceName);
    // Cut to 31 bytes, so that the fill below leaves at least one zero at the end and the name
    // takes 32 bytes in total.
    face.resize(std::min<std::size_t>(face.size(), LF_FACESIZE - 1));
    object.bytes.insert(object.bytes.end(), face.begin(), face.end());
    object.fill(LF_FACESIZE - face.size());
    selectObject(kCreateFont, std::move(object));
    add(kSetTextColor, element.color);
    add(kSetBackMode, WORD{TRANSPARENT});

    std::string bytes;
    std::vector<short> steps;  // from byte to byte
    for (const wchar_t& letter : element.text) {
      const std::string own = text::toAnsi({&letter, 1});
      bytes += own;
      if (own.empty()) continue;
      // The width is a share of the text height: 0.5 at a height of 20 or -20 gives a step of 10.
      steps.push_back(word(letterWidth(letter, font) * std::abs(element.textHeight)));
      // There must be one step for each byte. A letter of two bytes has its whole width on the
      // first and 0 on the second.
      steps.resize(bytes.size());
    }
    RecordWriter values;
    // The last word, 0, says that no rectangle stands between these values and the text.
    values.put(word(element.points[0].y), word(element.points[0].x), static_cast<WORD>(bytes.size()),
               WORD{0});
    values.bytes.insert(values.bytes.end(), bytes.begin(), bytes.end());
    // An odd text is padded so that the steps start on a whole word.
    values.fill(bytes.size() % 2);
    for (const short step : steps) values.put(step);
    addRecord(kExtTextOut, values);
  }

  void writePicture(const Drawn& element) {
    const Drawn::Point &corner = element.points.front(), &opposite = element.points.back();
    RecordWriter values;
    // These values take 22 bytes, so after the record head the bitmap starts at byte 28, where
    // drawBitmap looks for it. Heights and vertical places come first here too.
    values.put(SRCCOPY, static_cast<WORD>(DIB_RGB_COLORS), word(element.pixels.height),
               word(element.pixels.width), short{0}, short{0}, word(opposite.y - corner.y),
               word(opposite.x - corner.x), word(corner.y), word(corner.x));
    const std::vector<BYTE> bitmap = makeDib(element.pixels);
    values.bytes.insert(values.bytes.end(), bitmap.begin(), bitmap.end());
    addRecord(kStretchBitmap, values);
  }

  struct InUse {
    std::vector<BYTE> bytes;  // as it was made
    WORD number = 0;
  };

  RecordWriter writer_;
  // In words, for the head.
  DWORD longest_ = 0;
  std::vector<bool> taken_;                   // the numbers of objects
  std::map<OldRecordFunction, InUse> inUse_;  // by the records that make them
};

}  // namespace

UINT GdipEmfToWmfBits(HENHMETAFILE picture, UINT size, BYTE* bytes, int mappingMode, int flags) {
  const RECT frame = EnhMetaFileFrame(picture);
  const auto side = [](std::int64_t start, std::int64_t end) {
    // Subtracted in 64 bits so that far corners cannot overflow. An empty or reversed side becomes
    // 1, and a longer one is limited to what a word can hold, so a frame 40000 wide is played at
    // 32767.
    return static_cast<LONG>(std::clamp<std::int64_t>(end - start, 1, 32767));
  };
  const RECT place{0, 0, side(frame.left, frame.right), side(frame.top, frame.bottom)};
  OldPictureWriter writer;
  if (flags & EmfToWmfBitsFlagsEmbedEmf) writer.embed(picture->bytes);
  writer.start(mappingMode, {place.right, place.bottom});
  HDC__ drawn;
  PlayEnhMetaFile(&drawn, picture, &place);
  for (const Drawn& element : drawn.drawn) writer.write(element);

  const std::vector<BYTE> all = writer.take();
  const auto needed = static_cast<UINT>(all.size());
  // Without a buffer the caller learns the size to provide. A buffer that is too small gets
  // nothing, and the result is 0.
  if (!bytes) return needed;
  if (size < needed) return 0;
  std::copy(all.begin(), all.end(), bytes);
  return needed;
}
