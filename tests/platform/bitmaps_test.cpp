/*
 * Tests how pictures are drawn on the simulated machine: stretched between device contexts, passed
 * through the bytes of a DIB, limited in their pixels, and shown on the controls of a dialog. The
 * fixture paints bitmaps in two colours, so that single pixels tell where a copy put each half.
 * The tests of controls store a dialog template in the resources first, because Create finds the
 * dialog there by its number.
 */
#include "afx/dialog.h"
#include "afx/pictures.h"
#include "platform/dialogs/template.h"
#include "platform/machine/call_log.h"
#include "platform/machine/device_context.h"
#include "platform/machine/dib.h"
#include "platform/machine/machine.h"
#include "platform/machine/metafiles.h"
#include "platform/machine/modules.h"
#include "platform/machine/pump.h"
#include "platform/machine/windows.h"
#include "platform/user/steps.h"
#include "tests/support/host_test.h"

namespace {

constexpr COLORREF kRed = RGB(255, 0, 0), kBlue = RGB(0, 0, 255);

class Bitmaps : public HostTest {
 protected:
  // Red on the left, blue on the right.
  void paintHalves(CBitmap& bitmap, int width, int height) {
    CMemoryDC memory;
    ASSERT_TRUE(bitmap.CreateCompatibleBitmap(&memory, width, height));
    memory.SelectObject(bitmap.m_hObject);
    // An odd width gives the spare column to blue: of 5 columns, 0 and 1 are red and 2 to 4 are
    // blue, since the right edge of a rectangle is not part of it.
    const CRect left(0, 0, width / 2, height), right(width / 2, 0, width, height);
    memory.FillSolidRect(&left, kRed);
    memory.FillSolidRect(&right, kBlue);
  }
};

TEST_F(Bitmaps, AreStretchedAndCopied) {
  CBitmap small, large;
  paintHalves(small, 2, 1);
  CMemoryDC from, to;
  from.SelectObject(small.m_hObject);
  large.CreateCompatibleBitmap(&to, 6, 4);
  to.SelectObject(large.m_hObject);
  // Each source pixel covers 3 columns and 4 rows, so the colours meet between columns 2 and 3,
  // which are the two looked at below.
  StretchBlt(to.m_hDC, 0, 0, 6, 4, from.m_hDC, 0, 0, 2, 1, SRCCOPY);
  EXPECT_EQ(large.m_hObject->pixels.at(2, 3), kRed);
  EXPECT_EQ(large.m_hObject->pixels.at(3, 0), kBlue);
  EXPECT_FALSE(::DeleteObject(large.m_hObject)) << "it is still selected";
}

TEST_F(Bitmaps, GoThroughTheFormOfFilesAtEveryDepth) {
  CBitmap bitmap;
  paintHalves(bitmap, 5, 3);
  for (const WORD depth : {1, 4, 8, 24, 32}) {
    // Room for the largest case, 5 pixels of 4 bytes in 3 rows, and for the 256 colours of depth 8
    // behind the header. The same record goes to both calls, so the colours GetDIBits writes are
    // those StretchDIBits reads.
    std::vector<BYTE> pixels(5 * 4 * 3), record(sizeof(BITMAPINFOHEADER) + 256 * sizeof(RGBQUAD));
    auto& info = reinterpret_cast<BITMAPINFO&>(*record.data());
    info.bmiHeader.biSize = sizeof info.bmiHeader;
    info.bmiHeader.biBitCount = depth;
    CBitmap read;
    CMemoryDC memory;
    ASSERT_EQ(GetDIBits(memory.m_hDC, bitmap.m_hObject, 0, 3, pixels.data(), &info, DIB_RGB_COLORS), 3);
    read.CreateCompatibleBitmap(&memory, 5, 3);
    memory.SelectObject(read.m_hObject);
    StretchDIBits(memory.m_hDC, 0, 0, 5, 3, 0, 0, 5, 3, pixels.data(), &info, DIB_RGB_COLORS, SRCCOPY);
    // Two colours fit even into the table of depth 1, so no depth may lose anything.
    EXPECT_EQ(read.m_hObject->pixels.all, bitmap.m_hObject->pixels.all) << depth;
  }
}

TEST_F(Bitmaps, HaveNoMorePixelsThanTheirRunsFill) {
  // Builds a run-length encoded DIB of 8 bits per pixel in memory: header, colour table, then the
  // run repeated the given number of times.
  const auto read = [](LONG width, LONG height, std::size_t times, std::initializer_list<BYTE> run) {
    BITMAPINFOHEADER head;
    head.biSize = sizeof head;
    head.biWidth = width;
    head.biHeight = height;
    head.biBitCount = 8;
    head.biCompression = 1;
    std::vector<BYTE> bytes(sizeof head + 256 * sizeof(RGBQUAD));
    std::memcpy(bytes.data(), &head, sizeof head);
    while (times-- > 0) bytes.insert(bytes.end(), run);
    return readDib(bytes);
  };
  // Each run is 250 pixels and an end of line. A thousand of them fill 250 x 1000 entirely, but
  // only a quarter of 1000 x 1000.
  EXPECT_TRUE(read(250, 1000, 1000, {250, 1, 0, 0}));
  EXPECT_FALSE(read(1000, 1000, 1000, {250, 1, 0, 0}));
  // Steps to the side, until they can't be counted any more
  constexpr std::size_t kSteps = 8'500'000;
  // Each step goes 255 pixels to the right, together 2,167,500,000, which is more than a signed
  // 32-bit number holds. The pixel added to each step in the second case lies beyond the width of
  // 4.
  EXPECT_TRUE(read(4, 2, kSteps, {0, 2, 255, 0}));
  EXPECT_TRUE(read(4, 2, kSteps, {0, 2, 255, 0, 1, 1}));
}

TEST_F(Bitmaps, InOnePictureAreLimitedTogether) {
  HDC__ context;
  drawPicture(&context, {0, 0, 9, 9}, Pixels(9, 9));
  // Leaves room for 100 pixels. The next picture takes 81 of them, and the last one no longer fits
  // in the remaining 19, so two are kept in all.
  context.pixelsDrawn = kMostPixels - 100;
  drawPicture(&context, {0, 0, 9, 9}, Pixels(9, 9));
  drawPicture(&context, {0, 0, 9, 9}, Pixels(9, 9));
  EXPECT_EQ(context.drawn.size(), 2u);
}

TEST_F(Bitmaps, StandOnButtons) {
  constexpr UINT kDialog = 570, kButton = 90, kPlain = 91, kHeld = 92;
  auto& library = host.machine.modules[L"resources"];
  library.dialogs[kDialog] = {L"", {{kButton, ControlKind::Push, L"", BS_OWNERDRAW}}};
  library.bitmaps[kPlain] = {{20, 10}, kRed};
  library.bitmaps[kHeld] = {{20, 10}, kBlue};
  CDialog dialog;
  dialog.Create(kDialog);
  CBitmapButton button;
  ASSERT_TRUE(button.SubclassDlgItem(kButton, &dialog));
  EXPECT_FALSE(button.LoadBitmaps(99));
  // The fourth argument is the picture for the disabled state, which EnableWindow(FALSE) brings up
  // below.
  EXPECT_TRUE(button.LoadBitmaps(kPlain, 0, 0, kHeld));
  const auto shownPicture = [&] {
    // Painting waits in the message queue, so the pump has to run before the last picture drawn is
    // the current one.
    host.machine.pump.run();
    return host.machine.windows.find(button.m_hWnd)->picture->drawn.back().pixels.at(0, 0);
  };
  EXPECT_EQ(shownPicture(), kRed);
  button.EnableWindow(FALSE);
  EXPECT_EQ(shownPicture(), kBlue);
}

TEST_F(Bitmaps, ALinkOpensWhatItStandsFor) {
  constexpr UINT kDialog = 571, kLink = 93;
  host.machine.modules[L"resources"].dialogs[kDialog] = {L"", {{kLink, ControlKind::Push, L"Licence"}}};
  CDialog dialog;
  dialog.Create(kDialog);
  CMFCLinkCtrl link;
  link.SubclassDlgItem(kLink, &dialog);
  link.SetURL(L"C:\\licence.html");
  // dialogAction only finds the action for a step; the second pair of brackets carries it out.
  dialogAction(dialog.m_hWnd, {L"click", L"93"})();
  EXPECT_EQ(host.machine.calls.calls().back(), L"ShellExecuteW(, C:\\licence.html, , 1)");
}

}  // namespace
