#include "options/pages/plot_page_layout.h"

#include "afx/wnd.h"

namespace {

constexpr int kHidden[] = {43066, 43065, 43063, 43064, 43056, 43073, 43058,
                           43072, 43042, 43051, 43041, 43049, 43043, 43050};

constexpr int kHidesPrinters = 43044, kPaperOfPlotter = 43053, kDeviceFrame = 43054, kPrintingFrame = 43055,
              kPlotStamp = 43057, kPlotStyles = 43062, kFileFrame = 43067, kOffsetFrame = 43068,
              kOffsets[] = {43069, 43070}, kPublishing[] = {43074, 43075, 43076};

CRect placeOf(CWnd& page, int control) {
  CRect place;
  page.GetDlgItem(control)->GetWindowRect(&place);
  page.ScreenToClient(&place);
  return place;
}

void move(CWnd& page, int control, LONG right, LONG down) {
  const CRect place = placeOf(page, control);
  page.GetDlgItem(control)->MoveWindow(
      {place.left + right, place.top + down, place.right + right, place.bottom + down});
}

}  // namespace

void layOutPlotPage(CWnd& page) {
  for (const int control : kHidden) page.GetDlgItem(control)->ShowWindow(SW_HIDE);

  const LONG grown = placeOf(page, kPaperOfPlotter).bottom - placeOf(page, kHidesPrinters).top + 5;
  CRect printing = placeOf(page, kPrintingFrame);
  printing.bottom += grown;
  page.GetDlgItem(kPrintingFrame)->MoveWindow(printing);
  move(page, kHidesPrinters, 0, grown);

  const CRect file = placeOf(page, kFileFrame), offset = placeOf(page, kOffsetFrame);
  const CRect below{file.left, file.bottom + 5, file.right, file.bottom + 5 + offset.Height()};
  page.GetDlgItem(kOffsetFrame)->MoveWindow(below);
  for (const int radio : kOffsets) move(page, radio, below.left - offset.left, below.top - offset.top);

  const LONG toButtons = printing.bottom - placeOf(page, kPlotStamp).top + 10;
  for (const int button : {kPlotStamp, kPlotStyles}) move(page, button, 0, toButtons);

  const LONG toPublishing = placeOf(page, kDeviceFrame).bottom + 20 + file.Height() + offset.Height() -
                            placeOf(page, kPublishing[0]).top;
  for (const int control : kPublishing) move(page, control, 0, toPublishing);
}
