#pragma once

#include <map>
#include <memory>
#include <string>

#include "afx/controls.h"
#include "kxbase/string.h"

struct KxFontEntry {
  KxString listName;
  KxString fontName;  // as texts have it; a font file may have that of its big font behind a comma
  int charset = 0;
  int pitchAndFamily = 0;
  bool isShxFont = false;
};

// Lists the fonts of this computer and those that the drawing's text styles name.
class CFontComboBox : public CComboBox {
 public:
  CFontComboBox();

  // False when a font has one of the names already. The list stays as it is.
  bool addFontEntry(KxFontEntry entry);
  bool hasFont(const KxString& name) const;
  // By either name, and then by the beginning of one; null when there is none.
  const KxFontEntry* findExactly(const KxString& name) const;
  const KxFontEntry* findByFontName(const KxString& name) const;
  const KxFontEntry* findByListName(const KxString& name) const;
  // Selects nothing for a font that isn't listed.
  void selectFontByName(const KxString& name);

 protected:
  LRESULT OnCreate(WPARAM, LPARAM);

  DECLARE_MESSAGE_MAP()

 private:
  using Table = std::map<std::wstring, std::shared_ptr<const KxFontEntry>, std::less<>>;

  static const KxFontEntry* findFontEntry(const Table& table, const KxString& name);

  Table byFontName_;
  Table byListName_;
};
