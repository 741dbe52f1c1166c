#pragma once

#include "afx/list_ctrl.h"
#include "dialogs/length_field.h"
#include "text/commands/dialogs/paragraph_changes.h"

// The tab stops of the paragraph dialog, with the fields for the position and the type of one.
class TabStopList {
 public:
  explicit TabStopList(double textHeight);

  void open(CWnd& dialog, const TextEditorTabStops& stops);
  // The stop that the fields describe. Where there is one already, that is selected.
  void add();
  void changeSelected();
  void changeTypeOfSelected();
  void removeSelected();
  void showSelected();
  void updateEnabled();

  // What the user has done to them.
  const std::vector<TabStopChange>& changes() const { return changes_; }
  LengthField& position() { return position_; }

 private:
  int selected() const { return rows_.GetNextItem(-1, LVNI_SELECTED); }
  unsigned chosenType() const;
  void showType(unsigned type);
  void list(int selectedRow);
  int rowAt(double position) const;

  CWnd* dialog_ = nullptr;
  CListCtrl rows_;
  TextEditorTabStops stops_;
  std::vector<TabStopChange> changes_;
  LengthField position_;
  bool isListing_ = false;
};
