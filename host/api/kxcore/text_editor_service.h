#pragma once

#include "kxbase/array.h"
#include "kxbase/rx_object.h"
#include "kxbase/string.h"
#include "kxdb/color.h"
#include "kxdb/object_id.h"

// What the ribbon and the menus know of a text that is edited in place, and what they do to it. A module
// gives the host one. Without an edit most questions have a fixed answer, and most orders do nothing.
class IKxTextEditorService : public KxRxObject {
  KXRX_DECLARE(IKxTextEditorService)

 public:
  static constexpr int kNumber = 166;

  struct Font {
    KxString name;  // empty for one that isn't listed
    bool isTypeface = false;
  };

  // Keys belong to a control of the host's from now on, or no more; without both, only once the present key
  // is done.
  virtual void setInterfaceActive(bool active, bool setBoth) = 0;
  // Set whenever the edit changes; the host clears it.
  virtual bool isChanged() const = 0;
  virtual void setChanged(bool changed) = 0;

  // --- characters
  virtual void getTextStyle(KxDbObjectId& style) const = 0;
  virtual void setTextStyle(const KxDbObjectId& style) = 0;
  virtual bool isTextAnnotative() const = 0;
  virtual void setAnnotative(bool on) = 0;
  virtual KxString getTextHeightText() const = 0;
  virtual void setTextHeight(double height) = 0;
  virtual KxArray<KxString> getRecentTextHeights(int& count) const = 0;
  virtual bool isMatchFormatOn() const = 0;
  virtual void setMatchFormat(bool on) = 0;
  virtual bool isBold() const = 0;
  virtual void setBold(bool on) = 0;
  virtual bool canBold() const = 0;
  virtual bool isItalic() const = 0;
  virtual void setItalic(bool on) = 0;
  virtual bool canItalic() const = 0;
  virtual bool isStrikethrough() const = 0;
  virtual void setStrikethrough(bool on) = 0;
  virtual bool canStrikethrough() const = 0;
  virtual bool isUnderline() const = 0;
  virtual void setUnderline(bool on) = 0;
  virtual bool canUnderline() const = 0;
  virtual bool isOverline() const = 0;
  virtual void setOverline(bool on) = 0;
  virtual bool canOverline() const = 0;
  virtual int canStack() const = 0;
  virtual void toggleStack() = 0;
  virtual int isStackSelected() const = 0;
  virtual bool canSuperSubscript() const = 0;
  virtual void toggleSuperscript() = 0;
  virtual bool isSuperscript() const = 0;
  virtual void toggleSubscript() = 0;
  virtual bool isSubscript() const = 0;
  virtual Font getFont() const = 0;
  virtual void setFont(const KxString& name) = 0;
  virtual KxArray<KxString> getFontNames() const = 0;
  virtual KxCmColor getColor() const = 0;
  virtual void setColor(const KxCmColor& color) = 0;
  virtual void getLayer(KxString& name) const = 0;
  virtual void setLayer(const KxString& name) = 0;
  virtual double getObliqueAngle() const = 0;
  virtual void setObliqueAngle(double degrees) = 0;
  virtual double getTracking() const = 0;
  virtual void setTracking(double factor) = 0;
  virtual double getWidthFactor() const = 0;
  virtual void setWidthFactor(double factor) = 0;

  // --- paragraphs and columns
  virtual int getAttachment() const = 0;
  virtual void reserved1() {}
  virtual bool isNumberingAllowed() const = 0;
  virtual bool isAutoListOn() const = 0;
  virtual unsigned getListInfo() const = 0;  // the type of the list at the selection
  virtual void reserved2() {}
  virtual bool canFormatParagraphs() const = 0;
  virtual double getLineSpacingFactor() const = 0;
  virtual void reserved3() {}
  virtual bool canAlignParagraphs() const = 0;
  virtual int getParagraphAlignment() const = 0;
  virtual void setParagraphAlignment(int alignment) = 0;
  virtual int getColumnType() const = 0;
  virtual void reserved4() {}
  virtual int getStaticColumnCount() const = 0;
  virtual void reserved5() {}
  virtual int getDynamicColumnHeightMode() const = 0;  // 1 manual, 0 automatic, -1 without such columns
  virtual void reserved6() {}
  virtual bool hasColumns() const = 0;
  virtual int reserved7() { return 1; }
  virtual void reserved8() {}

  // --- the editor
  virtual bool isSpellCheckOn() const = 0;
  virtual void toggleSpellCheck() = 0;
  virtual int getCharsetIndex() const = 0;
  virtual void reserved9() {}
  virtual bool isEditorSizeFree() const = 0;
  virtual void reserved10() {}
  virtual bool isToolbarShown() const = 0;
  virtual void reserved11() {}
  virtual bool reserved12() { return true; }
  virtual void reserved13() {}
  virtual bool isAutoCapsOn() const = 0;
  virtual void toggleAutoCaps() = 0;
  virtual bool isRulerShown() const = 0;
  virtual void toggleRuler() = 0;
  virtual bool isNotTableCell() const = 0;
  virtual bool canUndo() const = 0;
  virtual bool canRedo() const = 0;

  // --- orders by their numbers; others than those that a list of the host's has do nothing
  virtual void runCommand(int code) = 0;
  virtual void undo() = 0;
  virtual void redo() = 0;
  virtual void closeEditor() = 0;
  virtual void editBackgroundMask() = 0;
  virtual void setAttachment(int attachment) = 0;
  virtual void setListKind(int kind) = 0;
  virtual void setLineSpacingPreset(int preset) = 0;
  virtual void showParagraphDialog() = 0;
  virtual void clearLineSpacing() = 0;
  virtual void setColumns(int kind, int value) = 0;
  virtual void insertSymbol(int code) = 0;
  virtual void insertField() = 0;
  virtual void showParagraphDialogDirect() = 0;
  virtual void showFindReplace() = 0;
  virtual void setCharsetIndex(int index) = 0;
  virtual void toUpperCase() = 0;
  virtual void toLowerCase() = 0;
  virtual bool hasSelection() const = 0;
};
