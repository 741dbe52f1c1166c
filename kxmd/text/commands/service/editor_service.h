/*
 * Declares the service through which the host reads and changes the text being edited. Getters
 * look the running edit up anew on each call and fall back to neutral values without one, while
 * setters mostly turn into editor commands or formatting calls. As an observer of the edit the
 * service also keeps three flags: one tells that something changed, the other two whether the
 * host's controls hold the keys. beginSession resets these flags for a new edit.
 */
#pragma once

#include "kxcore/text_editor_service.h"
#include "text/editor/observers.h"

class InplaceSession;
class TextEditor;
class TextEditorSelectionBase;

// Gives the host's ribbon and menus the text that is edited, and follows the edit for them.
class KxTextEditorService final : public IKxTextEditorService, public InplaceObserver {
 public:
  static KxTextEditorService& instance();

  // --- for the edit
  void beginSession();
  // A click elsewhere takes the keys back from the host's controls.
  void withdrawClaims();
  // The details of the change are dropped; isChanged() only says that there was one.
  void update(unsigned changes) override;
  void enable(bool) override {}
  // The window isn't looked at: while the host's controls are active, the answer is true for each
  // window asked about.
  bool ownsWindow(HWND) override { return isActive_; }
  // A release that was only requested takes effect here, after the character has been handled.
  void afterCharInput() override { isActive_ = isRequested_; }

  void setInterfaceActive(bool active, bool setBoth) override;
  bool isChanged() const override { return isChanged_; }
  // The one way to clear the flag; the service itself only raises it.
  void setChanged(bool changed) override { isChanged_ = changed; }

  // --- service_characters.cpp
  void getTextStyle(KxDbObjectId& style) const override;
  void setTextStyle(const KxDbObjectId& style) override;
  bool isTextAnnotative() const override;
  void setAnnotative(bool on) override;
  KxString getTextHeightText() const override;
  void setTextHeight(double height) override;
  // count is written only when there is an edit with a panel, so callers should set it beforehand.
  KxArray<KxString> getRecentTextHeights(int& count) const override;
  bool isMatchFormatOn() const override;
  void setMatchFormat(bool on) override;
  bool isBold() const override;
  void setBold(bool on) override;
  bool canBold() const override;
  bool isItalic() const override;
  void setItalic(bool on) override;
  // Bold and italic share one condition, as both are refused for SHX fonts.
  bool canItalic() const override { return canBold(); }
  bool isStrikethrough() const override;
  void setStrikethrough(bool on) override;
  // Lines through, under and over the text don't depend on the font, so these three hold even
  // without an edit.
  bool canStrikethrough() const override { return true; }
  bool isUnderline() const override;
  void setUnderline(bool on) override;
  bool canUnderline() const override { return true; }
  bool isOverline() const override;
  void setOverline(bool on) override;
  bool canOverline() const override { return true; }
  Font getFont() const override;
  void setFont(const KxString& name) override;
  KxArray<KxString> getFontNames() const override;
  KxCmColor getColor() const override;
  void setColor(const KxCmColor& color) override;
  double getObliqueAngle() const override;
  void setObliqueAngle(double degrees) override;
  double getTracking() const override;
  void setTracking(double factor) override;
  double getWidthFactor() const override;
  void setWidthFactor(double factor) override;
  // Counts from 0 in the order of the editor's charset commands, as setCharsetIndex takes it.
  int getCharsetIndex() const override;

  // --- service_states.cpp
  int canStack() const override;
  int isStackSelected() const override;
  bool canSuperSubscript() const override;
  bool isSuperscript() const override;
  bool isSubscript() const override;
  void getLayer(KxString& name) const override;
  int getAttachment() const override;
  bool isNumberingAllowed() const override;
  bool isAutoListOn() const override;
  unsigned getListInfo() const override;
  bool canFormatParagraphs() const override;
  double getLineSpacingFactor() const override;
  // Alignment is a paragraph format, so it is possible exactly where the others are.
  bool canAlignParagraphs() const override { return canFormatParagraphs(); }
  int getParagraphAlignment() const override;
  int getColumnType() const override;
  int getStaticColumnCount() const override;
  // -1 when the columns aren't dynamic, 0 for automatic and 1 for manual height.
  int getDynamicColumnHeightMode() const override;
  // Relies on 0 being the type without columns, which is also the answer when no text is edited.
  bool hasColumns() const override { return getColumnType() > 0; }
  bool isSpellCheckOn() const override;
  bool isEditorSizeFree() const override;
  bool isToolbarShown() const override;
  bool isAutoCapsOn() const override;
  bool isRulerShown() const override;
  bool isNotTableCell() const override;
  bool canUndo() const override;
  bool canRedo() const override;
  bool hasSelection() const override;

  // --- service_orders.cpp
  void toggleStack() override;
  void toggleSuperscript() override;
  void toggleSubscript() override;
  void setLayer(const KxString& name) override;
  void setParagraphAlignment(int alignment) override;
  void toggleSpellCheck() override;
  void toggleAutoCaps() override;
  void toggleRuler() override;
  // Codes are the host's own numbers; those missing from the table in service_orders.cpp do
  // nothing.
  void runCommand(int code) override;
  void undo() override;
  void redo() override;
  void closeEditor() override;
  void editBackgroundMask() override;
  void setAttachment(int attachment) override;
  void setListKind(int kind) override;
  void setLineSpacingPreset(int preset) override;
  void showParagraphDialog() override;
  void clearLineSpacing() override;
  void setColumns(int kind, int value) override;
  void insertSymbol(int code) override;
  void insertField() override;
  void showParagraphDialogDirect() override;
  void showFindReplace() override;
  void setCharsetIndex(int index) override;
  void toUpperCase() override;
  void toLowerCase() override;

 private:
  // Null while no text is edited.
  static InplaceSession* session();
  // The same where texts have more than lines over and under them.
  static InplaceSession* formattedSession();
  // Null without an edit, so check it before use.
  static const TextEditorSelectionBase* typingAttributes();
  // One of the editor's commands by its number.
  static void command(unsigned id);

  // Raised by a new edit, by its changes and by some refused orders.
  bool isChanged_ = false;
  // What ownsWindow answers.
  bool isActive_ = false;
  // What the host asked for last; it can be false while isActive_ is still true.
  bool isRequested_ = false;
};

// As the host's service 166, which goes before the editor does.
void installTextEditorService();
// Call this before deleteTextEditorService, since the host holds a plain pointer to the object.
void withdrawTextEditorService();
void deleteTextEditorService();
