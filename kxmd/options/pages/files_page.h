#pragma once

#include "afx/image_list.h"
#include "options/options_page.h"
#include "options/pages/tree_list.h"

class FileLocationNode;

// Where the host looks for files, as a tree. The places are the host's, and are edited as they stand.
class COptionsPagePath : public COptionsPageBase {
 public:
  void loadSettings() override;
  void initHelpTexts() override;
  void saveSettings() override;
  BOOL ExchangeData(BOOL save) override;
  void OnMainDialogApply() override;
  BOOL PreTranslateMessage(MSG* message) override;

  // The heading of that name, in any case.
  void selectHeading(const KxString& name);
  void dropLabelEdit() { tree_.EndEditLabelNow(TRUE); }

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnBrowse();
  BOOL OnAdd();
  BOOL OnRemove();
  BOOL OnMoveUp() { return move(-1); }
  BOOL OnMoveDown() { return move(1); }
  BOOL OnSetCurrent();
  void OnSelected(NMHDR*, LRESULT*);
  void OnOpened(NMHDR* notice, LRESULT*);
  void OnClick(NMHDR*, LRESULT*);
  void OnDoubleClick(NMHDR*, LRESULT*);
  void OnBeginLabel(NMHDR* notice, LRESULT* isRefused);
  void OnEndLabel(NMHDR* notice, LRESULT* isTaken);

  DECLARE_MESSAGE_MAP()

 private:
  void loadPictures();
  HTREEITEM insert(FileLocationNode& node, HTREEITEM parent);
  FileLocationNode* nodeOf(HTREEITEM item) const;
  // Whether the user may change it: it stands below a heading and isn't only to be read.
  bool isEditable(HTREEITEM item) const;
  // Below which new entries go when this one is selected; null when none can be added.
  HTREEITEM containerOf(HTREEITEM item) const;
  bool hasSibling(HTREEITEM item) const;
  void edit(HTREEITEM item);
  void setLabel(HTREEITEM item, const wchar_t* text);
  void removeEntry(HTREEITEM item);
  BOOL move(int places);
  void enableButtons();

  COptionsTreeList tree_;
  CImageList pictures_;
};
