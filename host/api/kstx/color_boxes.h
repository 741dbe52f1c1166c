#pragma once

#include <vector>

#include "kstx/controls.h"
#include "kxdb/color.h"

// A list of colours that drops down: by layer and by block, the basic ones, those used lately, and one with
// which the user asks for any other. An entry's cargo tells its place among all colours of the box.
class CKxUiMRUComboBox : public CKxUiComboBox {
 public:
  ~CKxUiMRUComboBox() override;

  // Both before the box gets its window.
  void SetUseByLayer(BOOL use) { usesByLayer_ = use; }
  void SetUseByBlock(BOOL use) { usesByBlock_ = use; }

  // Answers the entry, or -1.
  int FindItemByCargo(int cargo) const;
  int GetItemCargo(int item) const { return static_cast<int>(GetItemData(item)); }

  // Lets the user choose any colour. Answers 1 when he did, with its entry.
  virtual int OnSelectOther(int current, int& chosen);

 protected:
  static constexpr int kOther = 0x7FFF;  // the cargo of the last entry

  void PreSubclassWindow() override;
  BOOL onChosen();

  int insertEntry(int at, const KxCmColor& color, const std::wstring& text);
  // Answers the entry of the colour, which is added to those used lately when it has none.
  int addColor(const KxCmColor& color);
  int findColor(const KxCmColor& color) const;
  // Of an entry that has one.
  const KxCmColor* colorAt(int item) const;

  std::vector<KxCmColor> colors_;  // by their cargo

  DECLARE_MESSAGE_MAP()

 private:
  BOOL usesByLayer_ = TRUE;
  BOOL usesByBlock_ = TRUE;
  int chosen_ = 0;
};

class CKxUiTrueColorComboBox : public CKxUiMRUComboBox {
 public:
  ~CKxUiTrueColorComboBox() override;

  int AddColorToMRU(const KxCmColor& color) { return addColor(color); }
  int FindItemByColor(const KxCmColor& color) const { return findColor(color); }
  // Answers false when no entry is chosen.
  BOOL GetCurrentItemColor(KxCmColor& color) const;
  // What by layer stands for.
  virtual BOOL GetCurrentLayerColor(KxCmColor& color);
};
using CKxUiTrueColorComboBoxExtend = CKxUiTrueColorComboBox;

// Offers a colour in the application's other lists too.
void kxuiAddColor(const KxCmColor& color);

// The same for colours that have an index.
class CKxUiColorComboBox : public CKxUiMRUComboBox {
 public:
  ~CKxUiColorComboBox() override;

  int AddColorToMRU(int index) { return addColor(ofIndex(index)); }
  // An entry with a text of its own.
  int AddColorItem(int index, const wchar_t* text);
  int FindItemByColorIndex(int index) const { return findColor(ofIndex(index)); }
  // -2 when no entry is chosen.
  int GetCurrentItemColorIndex() const;
  // The index that stands for by block; 0 at first.
  void SetBlockColorIndex(int index) { blockIndex_ = index; }
  virtual COLORREF GetRGBColor(int index) const;

 private:
  KxCmColor ofIndex(int index) const;

  int blockIndex_ = 0;
};
