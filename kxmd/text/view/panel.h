#pragma once

#include <array>

#include "dialogs/floating_toolbar.h"
#include "dialogs/toolbar_buttons.h"
#include "kstx/controls.h"
#include "kxbase/array.h"
#include "text/commands/dialogs/text_style_box.h"
#include "text/editor/observers.h"
#include "text/view/font_box.h"
#include "text/view/inplace_toolbar.h"
#include "text/view/panel_colors.h"
#include "text/view/panel_number.h"

class InplaceSession;

// Whether the user wants the formatting panel. He may want it only where no ribbon stands in for it.
bool isInplaceToolbarVisible();

// The window with which the user formats text while he edits it. What he types into its fields is taken over
// when he leaves them.
class InplacePanel final : public FloatingToolbar, public InplaceObserver {
 public:
  explicit InplacePanel(InplaceSession& session);
  ~InplacePanel() override;

  void update(unsigned changes) override;
  void enable(bool on) override { EnableWindow(on); }
  bool ownsWindow(HWND window) override;
  void afterCharInput() override {}

  // Above the text and within the main window.
  void placeAboveText();

  // Once for each entry that was rejected: its user wants to mend it.
  bool refusesToFinish() { return !std::exchange(acceptFlag_, true); }

  // Those that the user can choose from, as they are shown.
  KxArray<KxString> heightList() const;
  KxArray<KxString> fontList() const;
  // By one of its names, or the beginning of one; null when there is none.
  const KxFontEntry* lookupFont(const KxString& name) const;

 protected:
  BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
  BOOL PreTranslateMessage(MSG* message) override;
  LRESULT OnMouseActivate(WPARAM, LPARAM);
  void OnKeyDown(UINT, UINT, UINT) { giveFocusBack(); }
  void OnOK() { giveFocusBack(); }

  // --- what the user does with the controls
  void OnButton(UINT id);
  void OnDropDown(NMTOOLBAR* notice, LRESULT*);
  void OnStyle();
  void OnFont();
  void OnHeightChosen();
  void OnHeightLeft();
  void OnColorsOpened();
  void OnColorChosen() { colorPending_ = true; }
  void OnColorsClosed();
  void OnListClosed(UINT id);
  void OnListCancelled() { update(kTextStyleChanged | kFontChanged | kTextHeightChanged | kColorChanged); }
  void OnNumberLeft(UINT id);
  void OnVScroll(UINT code, UINT position, CScrollBar* bar);

  DECLARE_MESSAGE_MAP()

 private:
  // --- panel.cpp
  void createBars();
  void createBoxes();
  void layOut();
  void explainBoxes();
  bool isEntry(HWND window) const;
  void giveFocusBackUnlessUsed();

  // --- panel_commands.cpp
  void finish();
  void run(UINT button, bool isChecked);
  void setHeight(double height);
  void refuse(const KxString& message);
  void setNumber(PanelNumber& number, double value);

  // --- panel_refresh.cpp
  struct Shown;
  static const Shown kShown[];
  CToolCmdUI button(UINT id);
  void showButton(UINT id, bool isEnabled, bool isChecked);
  void showStyle();
  void showFont();
  void showHeight();
  void showColor();
  void showSlant();
  void showLines();
  void showHistory();
  void showStack();
  void showRuler();
  void showParagraphs();
  void showCases();
  void showNumbers();
  void showColumns();
  void showAnnotative();
  void showFormatCopy();
  void showScripts();
  void showList();
  void showWindows();
  void showSpelling();

  // Of all edits, for the next one.
  static inline std::vector<double> savedHeights;

  InplaceSession& session_;
  InplaceToolbar upperBar_, lowerBar_;
  CImageList upperImages_, lowerImages_, lowerDisabledImages_;
  CStatic separator_;
  CTextStyleComboBox styleBox_;
  CFontComboBox fontBox_;
  CKxUiComboBox heightBox_;
  CInplaceColorComboBox colorBox_;
  LengthField height_;
  std::array<PanelNumber, 3> numbers_;
  CKdToolTipCtrl tips_;
  CFont panelFont_;
  unsigned pending_ = 0;       // what has changed since it was shown last
  bool colorPending_ = false;  // chosen, but the list is open still
  bool acceptFlag_ = true;
  bool isClosing_ = false;
};

// Keeps the panel out of the way of a dialog. There may be none.
class HiddenPanel {
 public:
  explicit HiddenPanel(InplacePanel* panel) : panel_(panel) {
    if (panel_) panel_->ShowWindow(SW_HIDE);
  }
  ~HiddenPanel() {
    if (panel_) panel_->update(kPanelShownChanged);
  }
  HiddenPanel(const HiddenPanel&) = delete;
  HiddenPanel& operator=(const HiddenPanel&) = delete;

 private:
  InplacePanel* panel_;
};
