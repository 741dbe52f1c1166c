/*
 * Checks painting by what is recorded rather than by pixels: drawing adds entries with text,
 * colour and points, and the tests read these. The first tests use a panel with a title that
 * paints itself, a list that draws its rows and a handler for colours; drawn() runs the pump
 * first, so that pending paints are done before the record is read. The DeviceContexts tests draw
 * straight into a context without a window and check units, saved states, clipping and copying.
 */
#include "afx/controls.h"
#include "afx/dialog.h"
#include "afx/list_ctrl.h"
#include "platform/dialogs/template.h"
#include "platform/machine/device_context.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/machine/pump.h"
#include "platform/machine/windows.h"
#include "platform/user/steps.h"
#include "tests/support/host_test.h"

namespace {

enum Id { kDialog = 550, kTitle = 70, kLink, kFiles, kPreview };

// Shortens its text where it doesn't fit.
class Title : public CStatic {
 public:
  int painted = 0;

 protected:
  void OnPaint() {
    ++painted;
    CPaintDC context(this);
    CRect area;
    GetClientRect(&area);
    CString text;
    GetWindowText(text);
    // "C:\house.dwg" fits into the label; forty times W doesn't and becomes "...".
    const bool fits = context.GetTextExtent(text).cx <= area.Width();
    context.DrawText(fits ? text : CString(L"..."), &area, DT_CENTER);
  }
  DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Title, CStatic)
ON_WM_PAINT()
END_MESSAGE_MAP()

class Files : public CListCtrl {
 public:
  // With rows 20 high, the highlight of row 1 starts at y 20.
  void MeasureItem(LPMEASUREITEMSTRUCT item) override { item->itemHeight = 20; }
  void DrawItem(LPDRAWITEMSTRUCT item) override {
    CDC* context = CDC::FromHandle(item->hDC);
    const int row = static_cast<int>(item->itemID);
    // The background has to come before the text, or it would cover it.
    if (item->itemState & ODS_SELECTED) context->FillSolidRect(&item->rcItem, GetSysColor(COLOR_HIGHLIGHT));
    CRect label;
    GetSubItemRect(row, 1, LVIR_LABEL, label);
    context->TextOut(label.left, label.top, GetItemText(row, 1));
  }
};

class Panel : public CDialog {
 public:
  using CDialog::CDialog;
  Title title;
  Files files;

 protected:
  BOOL OnInitDialog() override {
    title.SubclassDlgItem(kTitle, this);
    files.SubclassDlgItem(kFiles, this);
    return CDialog::OnInitDialog();
  }
  // Only static controls get the other colours. The brush returned here fills the background, so a
  // label records two entries: the fill and then its text.
  HBRUSH OnCtlColor(CDC* context, CWnd* control, UINT kind) {
    const HBRUSH before = CDialog::OnCtlColor(context, control, kind);
    if (kind != CTLCOLOR_STATIC) return before;
    context->SetTextColor(RGB(65, 127, 249));
    return GetSysColorBrush(COLOR_BTNFACE);
  }
  DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Panel, CDialog)
ON_WM_CTLCOLOR()
END_MESSAGE_MAP()

class Painting : public HostTest {
 protected:
  Painting() {
    host.machine.modules[L"resources"].dialogs[kDialog] = {
        L"Panel",
        {{kTitle, ControlKind::Label, L"C:\\house.dwg"},
         {kLink, ControlKind::Label, L"Licence"},
         {kFiles, ControlKind::Rows, L"", LVS_OWNERDRAWFIXED}}};
    panel.Create(kDialog);
    // The first paint is done here, which is why painted is 1 when a test begins.
    host.machine.pump.run();
  }

  // What comes back is the window's own record, not a copy, so it lasts no longer than that
  // record.
  const std::vector<HDC__::Drawn>& drawn(int id) {
    host.machine.pump.run();
    return host.machine.windows.find(GetDlgItem(panel.m_hWnd, id))->picture->drawn;
  }

  Panel panel{};
};

TEST_F(Painting, HappensWhenSomethingHasChanged) {
  EXPECT_EQ(panel.title.painted, 1);
  // Nothing has changed since, so running the pump again must not paint.
  host.machine.pump.run();
  EXPECT_EQ(panel.title.painted, 1);
  EXPECT_EQ(drawn(kTitle).back().text, L"C:\\house.dwg");
  panel.title.SetWindowText(std::wstring(40, L'W').c_str());
  EXPECT_EQ(drawn(kTitle).back().text, L"...");
  EXPECT_EQ(panel.title.painted, 2);
  panel.title.ShowWindow(SW_HIDE);
  // A hidden window isn't painted even if it is marked as changed, so the count stays at 2.
  panel.title.Invalidate();
  drawn(kTitle);
  EXPECT_EQ(panel.title.painted, 2);
}

TEST_F(Painting, AsksTheParentForColours) {
  ASSERT_EQ(drawn(kLink).size(), 2u);
  EXPECT_EQ(drawn(kLink)[0].color, GetSysColor(COLOR_BTNFACE));
  EXPECT_EQ(drawn(kLink)[1].color, RGB(65, 127, 249));
  EXPECT_EQ(drawn(kLink)[1].text, L"Licence");
}

TEST_F(Painting, LetsAListDrawItsRows) {
  panel.files.InsertColumn(0, L"File", LVCFMT_LEFT, 80);
  panel.files.InsertColumn(1, L"Path", LVCFMT_LEFT, 240);
  // An index beyond the end appends, so the index that InsertItem returns is used for the second
  // column.
  for (const wchar_t* name : {L"a", L"b"}) panel.files.SetItemText(panel.files.InsertItem(99, name), 1, name);
  panel.files.SetItemState(1, LVIS_SELECTED, LVIS_SELECTED);
  const auto& rows = drawn(kFiles);
  // Row 0 gives its text only; row 1, which is selected, gives the fill and then its text. The
  // text starts at x 80, behind the first column.
  ASSERT_EQ(rows.size(), 3u);
  EXPECT_EQ(rows[0].text, L"a");
  EXPECT_EQ(rows[1].color, GetSysColor(COLOR_HIGHLIGHT));
  EXPECT_EQ(rows[1].points[0].y, 20);
  EXPECT_EQ(rows[2].points[0].x, 80);
}

class DeviceContexts : public HostTest {
 protected:
  Drawn line(int x, int y) {
    MoveToEx(&context, 0, 0, nullptr);
    LineTo(&context, x, y);
    // A line that is clipped away adds no entry, and then the one before it comes back.
    return context.drawn.empty() ? Drawn{} : context.drawn.back();
  }
  void expectEnd(const Drawn& drawn, double x, double y) {
    ASSERT_EQ(drawn.points.size(), 2u);
    EXPECT_NEAR(drawn.points[1].x, x, 1e-9);
    EXPECT_NEAR(drawn.points[1].y, y, 1e-9);
  }

  HDC__ context;
};

TEST_F(DeviceContexts, MeasureInTheUnitsThatAreWanted) {
  EXPECT_EQ(SetMapMode(&context, MM_HIMETRIC), MM_TEXT);
  // 2540 hundredths of a millimetre are one inch, or 96 pixels. In this mode y points upwards, so
  // 1270 becomes -48.
  expectEnd(line(2540, 1270), 96, -48);
  EXPECT_EQ(SetMapMode(&context, MM_ANISOTROPIC), MM_HIMETRIC);
  // An extent of 0 is refused, as it would be divided by.
  EXPECT_FALSE(SetWindowExtEx(&context, 0, 10, nullptr));
  SetWindowExtEx(&context, 100, 100, nullptr);
  SetViewportExtEx(&context, 200, 300, nullptr);
  SetWindowOrgEx(&context, 10, 0, nullptr);
  SetViewportOrgEx(&context, 0, 5, nullptr);
  // x is (20 - 10) * 200 / 100 + 0 = 20, and y is (20 - 0) * 300 / 100 + 5 = 65.
  expectEnd(line(20, 20), 20, 65);
  POINT points[] = {{20, 20}};
  LPtoDP(&context, points, 1);
  EXPECT_EQ(points[0].y, 65);
  DPtoLP(&context, points, 1);
  EXPECT_EQ(points[0].x, 20);
  SetMapMode(&context, MM_ISOTROPIC);
  // Both directions now take the smaller scale, 2 instead of 3, so y becomes 20 * 2 + 5 = 45.
  expectEnd(line(20, 20), 20, 45);
}

TEST_F(DeviceContexts, GoBackToWhatWasSaved) {
  const HPEN pen = CreatePen(PS_DASH, 3, RGB(255, 0, 0));
  SelectObject(&context, pen);
  EXPECT_EQ(SaveDC(&context), 1);
  SetMapMode(&context, MM_HIMETRIC);
  EXPECT_EQ(IntersectClipRect(&context, 0, 0, 1, 1), SIMPLEREGION);
  EXPECT_EQ(SaveDC(&context), 2);
  SelectObject(&context, &context.ownPen);
  // The pen is no longer selected, but the saved states still refer to it.
  EXPECT_FALSE(DeleteObject(pen)) << "it may come back";
  EXPECT_FALSE(RestoreDC(&context, 3));
  // -2 goes back two states, to the first one. The line to 7, 8 then shows that pixels, the full
  // area and the dashed pen are back.
  EXPECT_TRUE(RestoreDC(&context, -2));
  const Drawn drawn = line(7, 8);
  expectEnd(drawn, 7, 8);
  EXPECT_EQ(drawn.penStyle, PS_DASH);
  EXPECT_EQ(drawn.penWidth, 3);
  // The restored pen is selected again, so the context has to let go of it before it can be
  // deleted.
  context.release();
  EXPECT_TRUE(DeleteObject(pen));
}

TEST_F(DeviceContexts, DrawNothingOutsideTheirArea) {
  EXPECT_EQ(IntersectClipRect(&context, 10, 10, 20, 20), SIMPLEREGION);
  const POINT corners[] = {{0, 0}, {30, 0}, {30, 15}, {0, 15}};
  Polygon(&context, corners, 4);
  ASSERT_EQ(context.drawn.size(), 1u);
  for (const Drawn::Point& point : context.drawn[0].points)
    EXPECT_TRUE(point.x >= 10 && point.x <= 20 && point.y >= 10 && point.y <= 15);
  // The line comes from 0, 0 and is cut where it enters the area, at 10, 10. The next one, to 5,
  // 30, stays left of x 10 and records nothing.
  expectEnd(line(15, 15), 15, 15);
  EXPECT_EQ(context.drawn.back().points[0].x, 10);
  line(5, 30);
  EXPECT_EQ(context.drawn.size(), 2u);
  EXPECT_EQ(IntersectClipRect(&context, 30, 30, 40, 40), NULLREGION);
}

// Also after the context in which it was drawn has gone.
TEST_F(DeviceContexts, GiveOnWhatWasDrawnInMemory) {
  const HBITMAP bitmap = CreateCompatibleBitmap(nullptr, 20, 10);
  HDC memory = CreateCompatibleDC(nullptr);
  SelectObject(memory, bitmap);
  TextOutW(memory, 5, 5, L"old", 3);
  const RECT all{0, 0, 20, 10};
  // The fill covers the whole bitmap, so "old" drops out of the record and two entries remain: the
  // fill and "new".
  FillRect(memory, &all, GetSysColorBrush(COLOR_WINDOW));
  TextOutW(memory, 10, 5, L"new", 3);
  DeleteDC(memory);
  memory = CreateCompatibleDC(nullptr);
  SelectObject(memory, bitmap);
  // Copying 20 by 10 onto 40 by 20 doubles distances: "new" moves from 10, 5 to 100 + 2 * 10 = 120
  // and 100 + 2 * 5 = 110.
  StretchBlt(&context, 100, 100, 40, 20, memory, 0, 0, 20, 10, SRCCOPY);
  DeleteDC(memory);
  DeleteObject(bitmap);
  ASSERT_EQ(context.drawn.size(), 2u);
  EXPECT_EQ(context.drawn[1].text, L"new");
  EXPECT_EQ(context.drawn[1].points[0].x, 120);
  EXPECT_EQ(context.drawn[1].points[0].y, 110);
}

}  // namespace
