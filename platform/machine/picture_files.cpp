#include "win/picture_files.h"

#include "platform/machine/call_log.h"
#include "platform/machine/device_context.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/picture_header.h"
#include "platform/machine/user_settings.h"

struct IPicture {
  PictureHeader header;
};

namespace {

constexpr const wchar_t* kFilePicture = L"picture";

std::optional<PictureHeader> headerOf(const void* file, std::size_t size) {
  return readPictureHeader({static_cast<const char*>(file), size});
}

}  // namespace

LONG OleLoadPicture(const void* file, std::size_t size, IPicture** picture) {
  constexpr LONG kCannotRead = -1;
  const auto header = headerOf(file, size);
  if (!header) return kCannotRead;
  Machine::current().ledger.take(kFilePicture);
  *picture = new IPicture{*header};
  return 0;
}

SIZE PictureSize(const IPicture* picture) {
  constexpr int kPerInch = 2540;
  const PictureHeader& header = picture->header;
  const std::int64_t dots = header.dotsPerInch ? header.dotsPerInch : Machine::current().settings.dotsPerInch;
  const auto length = [&](int pixels) {
    return static_cast<LONG>((pixels * std::int64_t{kPerInch} + dots / 2) / dots);
  };
  return {length(header.width), length(header.height)};
}

LONG RenderPicture(IPicture* picture, HDC, int x, int y, int width, int height) {
  CallLog& calls = Machine::current().calls;
  calls.add(L"RenderPicture", L"%d x %d, %d, %d, %d, %d", picture->header.width, picture->header.height, x, y,
            width, height);
  return static_cast<LONG>(calls.answer(L"RenderPicture", 0));
}

void ReleasePicture(IPicture* picture) {
  if (picture) Machine::current().ledger.give(kFilePicture);
  delete picture;
}

HBITMAP LoadImageBytes(const void* file, std::size_t size) {
  const auto header = headerOf(file, size);
  return header ? makeTool({.kind = HGDIOBJ__::Bitmap, .pixels = Pixels(header->width, header->height)})
                : nullptr;
}

HICON CreateIconIndirect(const ICONINFO* info) {
  if (!info->hbmMask || !info->hbmColor) return nullptr;
  Machine::current().ledger.take(L"icon");
  const Pixels& pixels = info->hbmColor->pixels;
  return new HICON__{text::format(L"%d x %d", pixels.width, pixels.height)};
}

int GetDeviceCaps(HDC, int measure) {
  return measure == LOGPIXELSX || measure == LOGPIXELSY ? Machine::current().settings.dotsPerInch : 0;
}
