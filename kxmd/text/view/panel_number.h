#pragma once

#include <optional>

#include "afx/common_controls.h"
#include "afx/controls.h"
#include "afx/tool_bar.h"
#include "dialogs/length_field.h"
#include "text/model/selection_base.h"

class InplaceFormatting;

// Decimal, whatever the drawing's units are.
KxString formatPanelValue(double value);

// A property of characters that the formatting panel shows as a number, with two arrows beside it.
class PanelNumber {
 public:
  struct Kind {
    int field;
    int spin;
    double least;
    double most;
    int steps;  // of the arrows from one whole number to the next
    int stepWhenMixed;
    UINT stepsAtOnce;
    std::optional<double> (TextEditorSelectionBase::*get)() const;
    void (InplaceFormatting::*set)(double value);
  };

  explicit PanelNumber(const Kind& kind);

  void create(CToolBar& bar);
  void show(const TextEditorSelectionBase& text);
  bool isFor(int control) const { return control == kind.field || control == kind.spin; }

  // What the user typed, when that is a number within the limits.
  bool isUntouched() const { return field_.isUntouched(*edit_.GetParent()); }
  std::optional<double> typed();
  // Where the arrows stand.
  double chosen() const { return static_cast<double>(spin_.GetPos()) / kind.steps; }

  void repaint();

  const Kind& kind;

 private:
  LengthField field_;
  CEdit edit_;
  CSpinButtonCtrl spin_;
};

extern const PanelNumber::Kind kObliqueAngle, kTracking, kWidthFactor;
