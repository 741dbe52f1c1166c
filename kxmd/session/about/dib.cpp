#include "session/about/dib.h"

#include <cstring>
#include <memory>

#include "win/file_stream.h"

namespace {

constexpr WORD kBitmapType = 0x4D42;  // "BM"
constexpr DWORD kHeaderSize = 40;
constexpr std::size_t kMostColours = 256;

using File = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

File openFile(const wchar_t* path, const wchar_t* mode) { return {_wfopen(path, mode), std::fclose}; }

std::size_t coloursOf(WORD depth) { return depth <= 8 ? std::size_t{1} << depth : 0; }

// Rows end at whole words of 32 bits.
std::int64_t rowSize(std::int64_t width, WORD depth) { return (width * depth + 31) / 32 * 4; }

// Nothing in a file is taken at its word.
bool fits(const BITMAPFILEHEADER& file, const BITMAPINFOHEADER& info, std::int64_t length) {
  constexpr WORD kDepths[] = {1, 4, 8, 16, 24, 32};
  const std::int64_t offset = file.bfOffBits, height = std::abs(std::int64_t{info.biHeight});
  return file.bfType == kBitmapType && info.biSize == kHeaderSize && offset >= 54 && offset <= length &&
         info.biWidth > 0 && height > 0 && info.biCompression == BI_RGB &&
         std::find(std::begin(kDepths), std::end(kDepths), info.biBitCount) != std::end(kDepths) &&
         (info.biBitCount > 8 || info.biClrUsed <= coloursOf(info.biBitCount)) &&
         rowSize(info.biWidth, info.biBitCount) <= (length - offset) / height;
}

template <typename Header>
bool readHeader(std::FILE* file, Header& header) {
  return std::fread(&header, sizeof header, 1, file) == 1;
}

}  // namespace

int CDIBitmap::width() const { return isEmpty() ? 0 : info()->bmiHeader.biWidth; }
int CDIBitmap::height() const { return isEmpty() ? 0 : std::abs(info()->bmiHeader.biHeight); }

bool CDIBitmap::createFromBitmap(CDC& context, const CBitmap& bitmap) {
  *this = {};
  BITMAP form;
  if (!bitmap.GetBitmap(&form) || form.bmWidth <= 0 || form.bmHeight <= 0) return false;
  BITMAPINFOHEADER header;
  header.biSize = kHeaderSize;
  header.biWidth = form.bmWidth;
  header.biHeight = form.bmHeight;
  header.biPlanes = form.bmPlanes;
  header.biBitCount = form.bmBitsPixel <= 8 ? form.bmBitsPixel : WORD{24};
  info_.resize(sizeof header + coloursOf(header.biBitCount) * sizeof(RGBQUAD));
  std::memcpy(info_.data(), &header, sizeof header);
  pixels_.resize(static_cast<std::size_t>(rowSize(header.biWidth, header.biBitCount) * header.biHeight));
  const auto rows = static_cast<UINT>(header.biHeight);
  if (GetDIBits(context.m_hDC, bitmap.m_hObject, 0, rows, pixels_.data(),
                reinterpret_cast<BITMAPINFO*>(info_.data()), DIB_RGB_COLORS) == static_cast<int>(rows)) {
    createPalette();
    return true;
  }
  *this = {};
  return false;
}

bool CDIBitmap::loadFile(const wchar_t* path) {
  const File file = openFile(path, L"rb");
  if (file) return loadFromFile(file.get());
  *this = {};
  return false;
}

bool CDIBitmap::loadFromFile(std::FILE* file) {
  *this = {};
  if (read(file)) {
    createPalette();
    return true;
  }
  *this = {};
  return false;
}

bool CDIBitmap::read(std::FILE* file) {
  const long start = std::ftell(file);
  if (start < 0 || std::fseek(file, 0, SEEK_END) != 0) return false;
  const std::int64_t length = std::ftell(file) - start;
  BITMAPFILEHEADER outer;
  BITMAPINFOHEADER header;
  if (std::fseek(file, start, SEEK_SET) != 0 || !readHeader(file, outer) || !readHeader(file, header) ||
      !fits(outer, header, length))
    return false;
  const std::size_t between = outer.bfOffBits - sizeof outer - sizeof header;
  info_.resize(sizeof header + kMostColours * sizeof(RGBQUAD));
  std::memcpy(info_.data(), &header, sizeof header);
  const std::size_t colours = std::min(between, kMostColours * sizeof(RGBQUAD));
  if (std::fread(info_.data() + sizeof header, 1, colours, file) != colours) return false;
  pixels_.resize(static_cast<std::size_t>(length - outer.bfOffBits));
  return std::fseek(file, start + static_cast<long>(outer.bfOffBits), SEEK_SET) == 0 &&
         std::fread(pixels_.data(), 1, pixels_.size(), file) == pixels_.size();
}

void CDIBitmap::createPalette() {
  const BITMAPINFOHEADER& header = info()->bmiHeader;
  if (header.biBitCount > 8) return;
  const std::size_t count = header.biClrUsed ? header.biClrUsed : coloursOf(header.biBitCount);
  std::vector<BYTE> block(sizeof(LOGPALETTE) + count * sizeof(PALETTEENTRY));
  auto* colours = new (block.data()) LOGPALETTE;
  colours->palVersion = 0x300;
  colours->palNumEntries = static_cast<WORD>(count);
  for (std::size_t i = 0; i < count; ++i) {
    RGBQUAD colour;
    std::memcpy(&colour, info_.data() + sizeof header + i * sizeof colour, sizeof colour);
    const PALETTEENTRY entry{colour.rgbRed, colour.rgbGreen, colour.rgbBlue, 0};
    std::memcpy(block.data() + offsetof(LOGPALETTE, palPalEntry) + i * sizeof entry, &entry, sizeof entry);
  }
  palette_ = std::make_unique<CGdiObject>();
  palette_->Attach(CreatePalette(colours));
}

bool CDIBitmap::saveFile(const wchar_t* path) const {
  File file = openFile(path, L"wb");
  return file && saveToFile(file.get()) && std::fclose(file.release()) == 0;
}

bool CDIBitmap::saveToFile(std::FILE* file) const {
  if (isEmpty()) return false;
  const std::size_t infoSize =
      sizeof(BITMAPINFOHEADER) + coloursOf(info()->bmiHeader.biBitCount) * sizeof(RGBQUAD);
  BITMAPFILEHEADER outer;
  outer.bfType = kBitmapType;
  outer.bfOffBits = static_cast<DWORD>(sizeof outer + infoSize);
  outer.bfSize = static_cast<DWORD>(outer.bfOffBits + pixels_.size());
  return std::fwrite(&outer, sizeof outer, 1, file) == 1 &&
         std::fwrite(info_.data(), infoSize, 1, file) == 1 &&
         std::fwrite(pixels_.data(), 1, pixels_.size(), file) == pixels_.size();
}

void CDIBitmap::drawStretched(CDC& context, int x, int y, int toWidth, int toHeight) const {
  if (isEmpty()) return;
  SetStretchBltMode(context.m_hDC, COLORONCOLOR);
  StretchDIBits(context.m_hDC, x, y, toWidth, toHeight, 0, 0, width(), height(), pixels_.data(), info(),
                DIB_RGB_COLORS, SRCCOPY);
}

int CDIBitmap::paintSection(CDC& context, const CRect& to, const CRect& from) const {
  if (isEmpty()) return 0;
  return SetDIBitsToDevice(context.m_hDC, to.left, to.top, static_cast<DWORD>(to.Width()),
                           static_cast<DWORD>(to.Height()), from.left, height() - from.bottom, 0,
                           static_cast<UINT>(height()), pixels_.data(), info(), DIB_RGB_COLORS);
}
