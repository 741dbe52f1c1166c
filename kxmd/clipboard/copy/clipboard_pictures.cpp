/*
 * Draws the copied objects, or the current layout, into the pictures that go on the clipboard
 * beside the drawing. The enhanced metafile is the basis: it is measured in pixels, scaled to
 * hundredths of a millimetre and recorded, and the old metafile format is converted from its
 * bytes. The bitmap is drawn separately at the size of the screen. Each of them comes out as plain
 * bytes, so that no handle of a metafile outlives its function.
 */
#include <algorithm>
#include <cmath>

#include "access/host_access.h"
#include "access/picture_service.h"
#include "access/variables.h"
#include "clipboard/copy/copy_clipboard_command.h"
#include "clipboard/copy/picture_size.h"
#include "clipboard/screen_units.h"
#include "kxcore/environment_colors.h"
#include "kxcore/host_ui.h"
#include "kxcore/system.h"
#include "kxdb/entity.h"
#include "kxdb/open.h"
#include "win/metafiles.h"

namespace {

constexpr double kLongestSide = 32765;  // in hundredths of a millimetre

// The service's switches, which are off again at the end.
class PictureSwitches {
 public:
  explicit PictureSwitches(KxGiPictureService& service) : service_(service) {}
  // The service is shared, so both switches go off on every way out of the function that set them.
  ~PictureSwitches() {
    service_.setSwitchA(false);
    service_.setSwitchB(false);
  }
  PictureSwitches(const PictureSwitches&) = delete;
  PictureSwitches& operator=(const PictureSwitches&) = delete;

 private:
  KxGiPictureService& service_;
};

// All that can be opened, for as long as it is drawn.
class OpenEntities {
 public:
  explicit OpenEntities(const KxArray<KxDbObjectId>& ids) {
    for (const KxDbObjectId& id : ids) {
      KxDbObjectPointer<KxDbEntity> entity(id);
      if (!entity) continue;
      // The plain pointers are for the drawing call. They stay good because the opened objects
      // move into the list beside them and close only together with this one.
      all.append(entity.get());
      open_.push_back(std::move(entity));
    }
  }

  KxArray<KxDbEntity*> all;

 private:
  std::vector<KxDbObjectPointer<KxDbEntity>> open_;
};

// A display background wins, and then the other variable isn't asked. Variables that can't be read
// count as 0, which gives dark lines without a background.
KxGiPictureLook paperLook() {
  KxGiPictureLook look;
  if (integerVariable(L"WMFBKGND").value_or(0) != 0) {
    look.background = KxGiPictureLook::kDisplayBackground;
    look.fillsBackground = true;
  } else {
    look.foreground =
        integerVariable(L"WMFFOREGND").value_or(0) != 0 ? KxGiPictureLook::kBright : KxGiPictureLook::kDark;
  }
  return look;
}

struct PictureSizes {
  SIZE pixels;
  SIZE hundredths;  // of a millimetre
};

// A side without any length still has its pixel.
PictureSizes sizesOf(const PictureSize& size) {
  const double perPixel = hundredthsPerPixel();
  // Both sides shrink by the same factor, so the proportions stay. With 10 hundredths per pixel,
  // 6553 by 2000 pixels are 65530 by 20000 hundredths; the factor 0.5 makes them 32765 by 10000,
  // which is 3277 by 1000 pixels.
  double width = size.width * perPixel, height = size.height * perPixel;
  const double longest = std::max(width, height);
  const double factor = longest > kLongestSide ? kLongestSide / longest : 1;
  const auto side = [](double length) { return std::max<LONG>(static_cast<LONG>(length), 1); };
  width *= factor, height *= factor;
  return {{side(std::round(width / perPixel)), side(std::round(height / perPixel))},
          {side(width), side(height)}};
}

RECT frameOf(const PictureSize& size, const SIZE& hundredths) {
  const auto part = [](LONG side, double cut) { return static_cast<LONG>(side * cut); };
  return {part(hundredths.cx, size.leftCut), part(hundredths.cy, size.topCut),
          hundredths.cx - part(hundredths.cx, size.rightCut),
          hundredths.cy - part(hundredths.cy, size.bottomCut)};
}

// Takes over the handle and deletes it. The first call only asks for the length.
std::vector<BYTE> takeBytes(HENHMETAFILE picture) {
  std::vector<BYTE> bytes(GetEnhMetaFileBits(picture, 0, nullptr));
  GetEnhMetaFileBits(picture, static_cast<UINT>(bytes.size()), bytes.data());
  DeleteEnhMetaFile(picture);
  return bytes;
}

// The result is a METAFILEPICT head with the bits directly behind it, so the head's own handle
// stays null. The size is that of the whole picture in hundredths of a millimetre, as
// MM_ANISOTROPIC has it.
std::vector<BYTE> oldFormat(const std::vector<BYTE>& picture, const SIZE& size) {
  const HENHMETAFILE enhanced = SetEnhMetaFileBits(static_cast<UINT>(picture.size()), picture.data());
  if (!enhanced) return {};
  const auto convert = [&](UINT room, BYTE* bytes) {
    return GdipEmfToWmfBits(enhanced, room, bytes, MM_ANISOTROPIC, EmfToWmfBitsFlagsEmbedEmf);
  };
  const METAFILEPICT head{MM_ANISOTROPIC, size.cx, size.cy};
  // Without room the conversion only tells how many bytes it needs.
  const UINT length = convert(0, nullptr);
  std::vector<BYTE> bytes(sizeof head + length);
  std::copy_n(reinterpret_cast<const BYTE*>(&head), sizeof head, bytes.begin());
  convert(length, bytes.data() + sizeof head);
  DeleteEnhMetaFile(enhanced);
  return bytes;
}

// As a file holds it, from the last row to the first.
std::vector<BYTE> bitmapFile(HDC context, HBITMAP bitmap, const SIZE& size) {
  BITMAPINFO info{};
  info.bmiHeader.biSize = sizeof(BITMAPINFOHEADER);
  info.bmiHeader.biWidth = size.cx;
  info.bmiHeader.biHeight = size.cy;
  info.bmiHeader.biPlanes = 1;
  info.bmiHeader.biBitCount = 24;
  // Rows in a bitmap are filled up to a multiple of four bytes: 5 pixels take 15 bytes and get 16.
  const std::size_t row = (static_cast<std::size_t>(size.cx) * 3 + 3) / 4 * 4;
  constexpr std::size_t kStart = sizeof(BITMAPFILEHEADER) + sizeof(BITMAPINFOHEADER);
  std::vector<BYTE> bytes(kStart + row * static_cast<std::size_t>(size.cy));
  GetDIBits(context, bitmap, 0, static_cast<UINT>(size.cy), bytes.data() + kStart, &info, DIB_RGB_COLORS);
  const BITMAPFILEHEADER head{0x4D42, static_cast<DWORD>(bytes.size()), 0, 0, kStart};
  std::copy_n(reinterpret_cast<const BYTE*>(&head), sizeof head, bytes.begin());
  std::copy_n(reinterpret_cast<const BYTE*>(&info.bmiHeader), sizeof info.bmiHeader,
              bytes.begin() + sizeof head);
  return bytes;
}

}  // namespace

std::vector<BYTE> CCopyClipboardCommand::renderEnhMetafile(const KxArray<KxDbObjectId>& ids, SIZE& size) {
  KxGiPictureService* service = pictureService();
  if (!service) return {};
  const CVrHostUi* ui = getHostUiObject();
  const CVrExchangeSettings settings = ui ? ui->exchangeSettings() : CVrExchangeSettings();
  const PictureSwitches switches(*service);
  if (settings.pictureRendering == 1) service->setSwitchB(true);
  int extent = settings.pictureExtents;
  if (extent != kWholeScreen) service->setSwitchA(true);
  const std::optional<PictureSize> measured = computePictureSize(ids, extent);
  // The extent is looked at again after the measuring, so for the whole screen the switch is off
  // before anything is drawn.
  if (extent == kWholeScreen) service->setSwitchA(false);
  if (!measured) return {};
  // Objects smaller than a pixel both ways give no metafile. The bitmap can still be switched on
  // here because offer() draws it after this picture.
  if (measured->width < 1 && measured->height < 1) {
    if (settings.pictures == 1) bitmap = true;
    return {};
  }

  const auto [pixels, hundredths] = sizesOf(*measured);
  size = hundredths;
  const RECT frame = frameOf(*measured, hundredths);
  const bool drawsLayout = wholeSpace && !database.tilemode();
  // A layout is drawn in pixels, objects in hundredths of a millimetre; the window gives the
  // context the unit in use.
  const SIZE window = drawsLayout ? pixels : hundredths;
  // The frame is in hundredths of a millimetre, and without a reference context the current
  // display is the measure.
  const HDC context = CreateEnhMetaFileW(nullptr, nullptr, &frame, nullptr);
  // The two extents below only have an effect once this mode is set.
  SetMapMode(context, MM_ANISOTROPIC);
  SetWindowExtEx(context, window.cx, window.cy, nullptr);
  SetViewportExtEx(context, pixels.cx, pixels.cy, nullptr);
  SetBkMode(context, TRANSPARENT);
  if (drawsLayout) {
    service->drawCurrentLayout(context, pixels.cx, pixels.cy);
  } else {
    KxGiPictureLook look = paperLook();
    // One pixel in the units of the window: 10000 hundredths over 400 pixels give 25. The division
    // is sound as sizesOf() leaves no side below 1.
    look.lineWidth = hundredths.cx / pixels.cx;
    look.keepsView = extent == kWholeScreen;
    const OpenEntities entities(ids);
    service->drawEntities(database, context, {0, 0, hundredths.cx, hundredths.cy}, entities.all, look);
  }
  return takeBytes(CloseEnhMetaFile(context));
}

std::vector<BYTE> CCopyClipboardCommand::renderMetafilePicture(const KxArray<KxDbObjectId>& ids) {
  SIZE size;
  const std::vector<BYTE> picture = renderEnhMetafile(ids, size);
  // The size is set whenever there is a picture, so it isn't read without one.
  return picture.empty() ? picture : oldFormat(picture, size);
}

bool CCopyClipboardCommand::renderBitmap(COleDataSource& source, const KxArray<KxDbObjectId>& ids) {
  KxGiPictureService* service = pictureService();
  // The bitmap shows the screen as it is, whatever extents the settings ask for.
  int extent = kWholeScreen;
  const std::optional<PictureSize> screen = computePictureSize(ids, extent);
  if (!service || !screen) return false;
  const SIZE size{static_cast<LONG>(screen->width), static_cast<LONG>(screen->height)};
  const HDC context = CreateCompatibleDC(nullptr);
  const HBITMAP picture = CreateCompatibleBitmap(context, size.cx, size.cy);
  if (!picture) return DeleteDC(context), false;
  const HGDIOBJ before = SelectObject(context, picture);

  const CVrEnvironmentColors* colors = CVrSystem::instance()->vrEnvironmentColors();
  KxGiPictureLook look;
  // The same colour fills the bitmap first and then tells the service what it draws on.
  look.background = colors ? colors->backgroundColor(colors->currentContext()) : 0;
  look.keepsView = true;
  const RECT place{0, 0, size.cx, size.cy};
  const HBRUSH brush = CreateSolidBrush(look.background);
  FillRect(context, &place, brush);
  DeleteObject(brush);
  if (wholeSpace && !database.tilemode()) {
    service->drawCurrentLayout(context, size.cx, size.cy);
  } else {
    const OpenEntities entities(ids);
    service->drawEntities(database, context, place, entities.all, look);
  }
  source.CacheData(CF_BITMAP, bitmapFile(context, picture, size));
  // The bitmap has to leave the context before either is deleted.
  SelectObject(context, before);
  DeleteDC(context);
  DeleteObject(picture);
  return true;
}
