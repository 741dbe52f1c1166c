#pragma once

#include <memory>

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/string.h"
#include "kxdb/color.h"
#include "kxdb/object_id.h"
#include "win/gdi.h"
#include "win/messages.h"

class CVrTextEditor;
class KxDbDimension;
class KxDbEntity;
class KxDbField;
class KxDbMText;
class KxDbText;
class TextEditorInternal;
class TextEditorWipeoutInternal;

// What an edit answers: whether the object got what the user typed.
constexpr int kTextEdited = 0;
constexpr int kTextNotEdited = 3;

// Options for the edit of a single-line text.
constexpr unsigned kShortTextMenu = 0x1;
constexpr unsigned kRemovesTypedMarks = 0x2;  // "<>", which stands for a dimension's measured value
constexpr unsigned kAsksToSaveText = 0x4;
constexpr unsigned kHidesDrawingBehind = 0x8;  // also where the text stands in its place

// Is asked, in the order in which the handlers came, before the editor edits an object itself, and hears of
// the mouse while a text is edited.
class TextEditHandler {
 public:
  static constexpr int kNotTaken = 1;

  virtual int editObject(CVrTextEditor& editor, KxDbObjectId id, KxDbEntity& entity, bool flag) = 0;
  virtual int editDimension(CVrTextEditor& editor, KxDbDimension& dimension, bool preview) = 0;
  // Answers whether a click outside the text was for the handler.
  virtual bool clickedOutside(CVrTextEditor& editor, const KxGePoint3d& point) = 0;
  virtual void mouseMoved(CVrTextEditor& editor, const KxGePoint3d& point) = 0;

 protected:
  ~TextEditHandler() = default;
};

// The editor for texts in place, which a module gives the host. An object of a drawing is open for writing
// when its edit begins, and again when it has ended.
class CVrTextEditor {
 public:
  virtual ~CVrTextEditor();

  virtual void addEditHandler(TextEditHandler* handler) = 0;
  virtual void removeEditHandler(TextEditHandler* handler) = 0;

  // A multiline text that looks like the single-line one. Text that can't be edited as it stands has a style
  // made for it, which the caller erases; and one that stands on its lower end is told how deep its font
  // reaches.
  virtual std::unique_ptr<KxDbMText> textToTemporaryMText(const KxDbText& text, KxDbObjectId& madeStyle,
                                                          double& belowBaseline) = 0;

  // --- models of texts, for whoever writes texts without the user
  // The caller releases them.
  virtual TextEditorInternal* createTextModel(const KxDbMText& text) = 0;
  // Makes the model where there is none.
  virtual void loadTextModel(TextEditorInternal*& model, const KxDbMText& text) = 0;

  // The pixel of the view at which the user picked the text that is edited next.
  virtual bool setScreenOffset(int x, int y) = 0;

  // --- edits; each lasts until the user leaves it
  virtual int editObject(KxDbObjectId id, KxDbEntity* entity, bool flag) = 0;
  // With a preview the rest of the dimension is on show, also of one that is only being made.
  virtual int editDimensionText(KxDbDimension* dimension, bool preview) = 0;
  // With a set of texts the user goes on from line to line. The set gets a text for each, and owns the given
  // one from the call on.
  virtual int editText(KxDbText* text, KxArray<KxDbText*>* textSet, bool commitEmpty, unsigned options) = 0;
  virtual int editTableCell(KxDbMText* text, bool commitEmpty, bool tableCellMode, const KxDbObjectId& table,
                            int row, int column, int fragment, bool caretAtEnd) = 0;
  virtual int editMText(KxDbMText* text, bool commitEmpty, bool tableCellMode, bool caretAtEnd) = 0;
  // Without the user.
  virtual int pasteIntoMText(KxDbMText* text) = 0;
  virtual unsigned exitCode() = 0;  // how the last one ended

  // Asks where a new multiline text begins; answers 0 with a point.
  virtual int placeMText(const wchar_t* prompt, const KxGeVector3d& normal, KxGePoint3d& corner) = 0;
  virtual void editorBackgroundColor(KxCmEntityColor& color) = 0;

  // --- dialogs; each answers whether the user chose something
  // The field is the one to change, or null, and then the chosen one, open for writing. The owner is the
  // table whose cell gets it; in a block it can ask the references of that block.
  virtual int editField(KxDbField*& field, const KxDbObjectId& owner, bool isInBlock) = 0;
  virtual TextEditorWipeoutInternal& backgroundMaskSettings() = 0;
  virtual int editBackgroundMask() = 0;

  virtual void setBackgroundColor(COLORREF color) = 0;  // of the next edit only
  virtual int exitKey() const = 0;
  virtual bool endsCellEditing() const = 0;  // false when another cell is edited next

  // --- the edit that runs
  // The table whose cell is being edited, or a null id.
  virtual void editedTable(KxDbObjectId& table) const = 0;
  virtual void insertTextAtCaret(const KxString& text, bool isSymbol) = 0;

  virtual unsigned userData() const = 0;
  virtual void setUserData(unsigned value) = 0;
  virtual void setDrawTextFlag(bool on) = 0;
  // Without lists; empty when there is no text.
  virtual TextEditorInternal* createTextModelFromContents(const KxDbMText* text) = 0;
  virtual bool forwardChar(const MSG* message) = 0;
  // Whether frames keep their size on the screen.
  virtual void setHostFlag(bool on) = 0;
  virtual bool hostFlag() const = 0;
  // How far the frame of a cell's text reaches over the text, at its attached edge and at its sides.
  virtual void setHostValues(double atEdge, double atSides) = 0;
  virtual double hostValue1() const = 0;
  virtual double hostValue2() const = 0;
};
