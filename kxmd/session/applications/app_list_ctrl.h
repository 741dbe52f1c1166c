#pragma once

#include "afx/list_ctrl.h"
#include "kxbase/array.h"
#include "kxbase/string.h"

class CKdUiDialog;

// Application files by name and path. One that can't be unloaded is locked, and shown in grey.
class CAppListCtrl : public CListCtrl {
 public:
  // The dialog keeps the widths of the columns by names that begin like this.
  void setUp(const CKdUiDialog& dialog, const wchar_t* widthNames);
  void storeColumnWidths(const CKdUiDialog& dialog, const wchar_t* widthNames) const;

  // At the top. A file that is there already stays where it is.
  void addAppListItem(const KxString& path, bool locked);
  // In their order, each once.
  void addStored(const KxArray<KxString>& paths);
  KxArray<KxString> paths() const;

  KxArray<KxString> selectedPaths() const;
  void deleteSelected();
  void deletePaths(const KxArray<KxString>& gone);
  bool isLocked(int row) const { return GetItemData(row) != 0; }

  bool listsLoaded = false;  // files that couldn't be loaded don't belong here

  void DrawItem(LPDRAWITEMSTRUCT item) override;
  void MeasureItem(LPMEASUREITEMSTRUCT item) override;

 protected:
  void OnDropFiles(HDROP drop);

  DECLARE_MESSAGE_MAP()

 private:
  int find(const KxString& path) const;
  void append(const KxString& path);
  void keepLoaded(int firstDropped, const KxArray<KxString>& loaded);
  void drawColumn(CDC& context, int row, int column) const;
};

// Sent to the window two levels above the list with files that were dropped and loaded. Takes the list.
constexpr UINT kDroppedMessage = 11110;
