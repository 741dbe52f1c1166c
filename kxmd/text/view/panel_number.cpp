/*
 * Couples a text field and a pair of arrows to one character property, described by a Kind.
 * create() lays them over their places in the tool bar, show() writes the text's value into both,
 * and typed() or chosen() reads a new one back.
 */
#include "text/view/panel_number.h"

#include "kxcore/units.h"
#include "text/editor/formatting.h"
#include "text/view/panel_buttons.h"

using Text = TextEditorSelectionBase;

const PanelNumber::Kind kObliqueAngle{PanelId::ObliqueEdit,
                                      PanelId::ObliqueSpin,
                                      -85,
                                      85,
                                      1,
                                      0,
                                      1,
                                      &Text::getOblique,
                                      &InplaceFormatting::setObliqueAngle};
// The arrows count in hundredths: 0.75 to 4 becomes 75 to 400, and one click moves by 5, that is
// 0.05. For mixed text they stand at 100, or 1.0.
const PanelNumber::Kind kTracking{PanelId::TrackingEdit, PanelId::TrackingSpin,          0.75, 4, 100, 100, 5,
                                  &Text::getTracking,    &InplaceFormatting::setTracking};
const PanelNumber::Kind kWidthFactor{PanelId::WidthEdit,
                                     PanelId::WidthSpin,
                                     0.1,
                                     10,
                                     10,
                                     10,
                                     1,
                                     &Text::getWidthFactor,
                                     &InplaceFormatting::setWidthFactor};

KxString formatPanelValue(double value) {
  constexpr int kDecimal = 2, kCurrent = -1;
  KxString text;
  kxdbRToS3(value, kDecimal, kCurrent, text);
  // A value written as .75 becomes 0.75.
  return text.view().starts_with(L'.') ? KxString(L"0") + text.view() : text;
}

PanelNumber::PanelNumber(const Kind& numberKind)
    : kind(numberKind),
      field_{.id = kind.field, .least = kind.least, .most = kind.most, .write = formatPanelValue} {}

void PanelNumber::create(CToolBar& bar) {
  const auto place = [&](int id) {
    RECT rect;
    // The bar must already have a button with this number, because the control takes over its
    // rectangle.
    bar.GetItemRect(bar.CommandToIndex(static_cast<UINT>(id)), &rect);
    return rect;
  };
  edit_.Create(L"Edit", L"", WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP, place(kind.field), &bar,
               static_cast<UINT>(kind.field));
  spin_.Create(L"msctls_updown32", L"", WS_CHILD | WS_VISIBLE, place(kind.spin), &bar,
               static_cast<UINT>(kind.spin));
  spin_.SetBuddy(&edit_);
  spin_.SetRange32(static_cast<int>(kind.least * kind.steps), static_cast<int>(kind.most * kind.steps));
  const UDACCEL steps{1, kind.stepsAtOnce};
  spin_.SetAccel(1, &steps);
}

void PanelNumber::show(const TextEditorSelectionBase& text) {
  const auto value = (text.*kind.get)();
  field_.isMixed = !value;
  field_.value = value.value_or(0);
  field_.show(*edit_.GetParent());
  // The conversion to int truncates: 1.15 * 100 comes out just below 115 and would give 114
  // without the half. Angles go without it, as -15 + 0.5 would become -14.
  const double rounding = kind.steps == 1 ? 0 : 0.5;
  spin_.SetPos(value ? static_cast<int>(*value * kind.steps + rounding) : kind.stepWhenMixed);
}

std::optional<double> PanelNumber::typed() {
  return field_.take(*edit_.GetParent()) ? std::optional(field_.value) : std::nullopt;
}

void PanelNumber::repaint() {
  edit_.UpdateWindow();
  spin_.UpdateWindow();
}
