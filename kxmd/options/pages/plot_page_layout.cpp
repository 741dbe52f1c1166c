/*
 * Hides unused controls and moves the rest together. Each distance is the wanted place less the
 * present one, so a second run moves nothing. The printing frame has to grow before the buttons
 * are placed, as they go by its new bottom.
 */
#include "options/pages/plot_page_layout.h"

#include "dialogs/control_place.h"

namespace {

constexpr int kHidden[] = {43066, 43065, 43063, 43064, 43056, 43073, 43058,
                           43072, 43042, 43051, 43041, 43049, 43043, 43050};

constexpr int kHidesPrinters = 43044, kPaperOfPlotter = 43053, kDeviceFrame = 43054, kPrintingFrame = 43055,
              kPlotStamp = 43057, kPlotStyles = 43062, kFileFrame = 43067, kOffsetFrame = 43068,
              kOffsets[] = {43069, 43070}, kPublishing[] = {43074, 43075, 43076};

}  // namespace

void layOutPlotPage(CWnd& page) {
  // The page's template must hold each number, as GetDlgItem gives null for one it lacks.
  for (const int control : kHidden) page.GetDlgItem(control)->ShowWindow(SW_HIDE);

  // With the paper choice ending at 200 and the check box at 150, both shift by 55, leaving the
  // box at 205.
  const LONG grown = controlPlace(page, kPaperOfPlotter).bottom - controlPlace(page, kHidesPrinters).top + 5;
  CRect printing = controlPlace(page, kPrintingFrame);
  printing.bottom += grown;
  page.GetDlgItem(kPrintingFrame)->MoveWindow(printing);
  moveControl(page, kHidesPrinters, 0, grown);

  const CRect file = controlPlace(page, kFileFrame), offset = controlPlace(page, kOffsetFrame);
  const CRect below{file.left, file.bottom + 5, file.right, file.bottom + 5 + offset.Height()};
  page.GetDlgItem(kOffsetFrame)->MoveWindow(below);
  // The radios move by the same offset as their frame's corner.
  for (const int radio : kOffsets) moveControl(page, radio, below.left - offset.left, below.top - offset.top);

  const LONG toButtons = printing.bottom - controlPlace(page, kPlotStamp).top + 10;
  for (const int button : {kPlotStamp, kPlotStyles}) moveControl(page, button, 0, toButtons);

  const LONG toPublishing = controlPlace(page, kDeviceFrame).bottom + 20 + file.Height() + offset.Height() -
                            controlPlace(page, kPublishing[0]).top;
  for (const int control : kPublishing) moveControl(page, control, 0, toPublishing);
}
