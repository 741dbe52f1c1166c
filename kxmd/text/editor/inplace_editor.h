#pragma once

#include <vector>

#include "kxcore/text_editor.h"
#include "text/editor/host_text_model.h"
#include "text/editor/options.h"
#include "text/editor/table_cell.h"

class InplaceSession;

// The editor for texts where they stand in the drawing. There is one for the whole application, and each edit
// is a session of its own.
class KxEdInplaceTextEditor : public CVrTextEditor {
 public:
  // Makes it, and gives it to the host unless that has one already.
  static KxEdInplaceTextEditor& instance();
  static KxEdInplaceTextEditor* existing();  // null before it is made and once it is gone
  // Deletes it, and takes it back from the host.
  static void withdraw();

  KxEdInplaceTextEditor();
  ~KxEdInplaceTextEditor() override;

  // Null while no text is edited.
  InplaceSession* session() const { return session_; }

  void addEditHandler(TextEditHandler* handler) override;
  void removeEditHandler(TextEditHandler* handler) override;
  std::unique_ptr<KxDbMText> textToTemporaryMText(const KxDbText& text, KxDbObjectId& madeStyle,
                                                  double& belowBaseline) override;
  int placeMText(const wchar_t* prompt, const KxGeVector3d& normal, KxGePoint3d& corner) override;
  int editField(KxDbField*& field, const KxDbObjectId& owner, bool isInBlock) override;
  TextEditorWipeoutInternal& backgroundMaskSettings() override { return backgroundMask_; }
  TextEditorWipeout& backgroundMask() { return backgroundMask_.mask; }
  int editBackgroundMask() override;

  int editObject(KxDbObjectId id, KxDbEntity* entity, bool flag) override;
  int editText(KxDbText* text, KxArray<KxDbText*>* textSet, bool commitEmpty, unsigned options) override;
  int editTableCell(KxDbMText* text, bool commitEmpty, bool tableCellMode, const KxDbObjectId& table, int row,
                    int column, int fragment, bool caretAtEnd) override;
  int editMText(KxDbMText* text, bool commitEmpty, bool tableCellMode, bool caretAtEnd) override;
  int pasteIntoMText(KxDbMText* text) override;
  int editDimensionText(KxDbDimension* dimension, bool preview) override;

  unsigned exitCode() override { return exitCode_; }
  int exitKey() const override { return exitKey_; }
  bool endsCellEditing() const override { return endsCellEditing_; }

  void editedTable(KxDbObjectId& table) const override { table = editedCell_.table; }
  void insertTextAtCaret(const KxString& text, bool isSymbol) override;
  bool forwardChar(const MSG* message) override;

  TextEditorInternal* createTextModel(const KxDbMText& text) override;
  void loadTextModel(TextEditorInternal*& model, const KxDbMText& text) override;
  TextEditorInternal* createTextModelFromContents(const KxDbMText* text) override;

  bool setScreenOffset(int x, int y) override;
  POINT screenOffset() const { return screenOffset_; }
  void editorBackgroundColor(KxCmEntityColor& color) override;
  void setBackgroundColor(COLORREF color) override { backgroundColor_ = color; }
  std::optional<COLORREF> backgroundColor() const { return backgroundColor_; }
  void setDrawTextFlag(bool on) override { drawTextFlag_ = on; }
  bool drawTextFlag() const { return drawTextFlag_; }
  unsigned userData() const override { return userData_; }
  void setUserData(unsigned value) override { userData_ = value; }
  bool hostFlag() const override { return hostFlag_; }
  void setHostFlag(bool on) override { hostFlag_ = on; }
  double hostValue1() const override { return hostValue1_; }
  double hostValue2() const override { return hostValue2_; }
  void setHostValues(double atEdge, double atSides) override;
  bool hasTypedText() const;
  void writeTypedText(KxArray<KxDbEntity*>& newTexts);

  // --- for the session
  const std::vector<TextEditHandler*>& editHandlers() const { return editHandlers_; }
  void setExitKey(int key) { exitKey_ = key; }
  const EditedCell& editedCell() const { return editedCell_; }
  // The edit that comes next is that of another cell, whose whole text is then selected.
  void goOnToCell() {
    endsCellEditing_ = false;
    selectsNextCell_ = true;
  }

  InplaceOptions options;

 private:
  friend class InplaceSession;

  std::vector<TextEditHandler*> editHandlers_;
  HostWipeout backgroundMask_;
  InplaceSession* session_ = nullptr;
  unsigned exitCode_ = 0;
  int exitKey_ = -1;
  bool endsCellEditing_ = true;
  EditedCell editedCell_;
  bool selectsNextCell_ = false;

  // For the next edit only.
  POINT screenOffset_;
  std::optional<COLORREF> backgroundColor_;

  bool drawTextFlag_ = false;
  unsigned userData_ = 0;
  bool hostFlag_ = true;
  double hostValue1_ = 0;
  double hostValue2_ = 0;
};
