#pragma once

#include "text/model/attribute_table.h"
#include "text/model/columns.h"
#include "text/model/cursor.h"
#include "text/model/location.h"
#include "text/model/mtext_copy.h"
#include "text/model/paragraph.h"
#include "text/model/selection.h"
#include "win/types.h"

class InplaceTextEditor;
struct PastedText;
class TextEditorServices;

// What the paragraph looked like when the user typed a blank or a tab, for taking back an automatic list.
struct RememberedParagraphFormat {
  KxString typedSeparator;
  double firstIndent = 0;
  double leftIndent = 0;
  TextEditorTabStops tabStops;
};

enum class PasteMode : unsigned;

enum class SelectionNotice { None, Refresh, RefreshAndSyncAttributes };

// The multiline text under edit. It has a copy of the drawing's text, and the host's text engine fills the
// model anew each time it lays that copy out. Edits change the model in place; committing writes it back into
// the copy.
class TextEditor {
 public:
  TextEditor();
  ~TextEditor();
  TextEditor(const TextEditor&) = delete;
  TextEditor& operator=(const TextEditor&) = delete;

  // The copy, with all that the model has.
  KxDbMText* mtext() const;
  // The same for all but the contents, which may be older.
  const KxDbMText& look() const { return *mtext_; }
  bool isLoaded() const;
  // From the text's own coordinates, in which everything in the model is given.
  const KxGeMatrix3d& layoutToWorld() const { return layoutToWorld_; }

  // --- loading and writing back
  // Leaves the model unloaded when a field of the text can't be opened.
  void loadFromMText(const KxDbMText& source, PercentSigns percentSigns, bool isTableCell = false);
  void commit();
  // Also redraws, and ends the edit when nothing is left to edit.
  void commitContents();
  // Appends the fields to the list, which then owns them if they are handed over.
  KxString writeContents(KxArray<KxDbField*>& fields, bool handOverFields) const;
  // In place of a commit, when another change follows before anybody sees this one. The copy is brought up to
  // date when somebody asks for it, the lines by the next commit.
  void putOffCommit();
  // Whether the lines in the model are older than its text.
  bool awaitsLayout() const { return awaitsLayout_; }
  // Codes for \U+XXXX that were typed out become their character.
  void foldUnicodeEscapes();
  bool hasManualColumnHeights() const;

  // --- paragraphs
  int paragraphCount() const { return paragraphs_.count(); }
  const OwnedList<TextEditorParagraph>& paragraphs() const { return paragraphs_; }
  TextEditorParagraph* paragraphAt(int index) const { return paragraphs_.at(index); }
  TextEditorParagraph* insertParagraph(int index, std::unique_ptr<TextEditorParagraph> paragraph = nullptr);
  // All at once; with -1 they come behind the last one.
  void insertParagraphs(int index, OwnedList<TextEditorParagraph>& inserted);
  void removeParagraph(int index) { removeParagraphs(index, index + 1); }
  void removeParagraphs(int first, int end);
  void freeParagraphs();
  void refreshListLabelAttributes(int paragraph);
  void rememberParagraphFormat(const KxString& typedSeparator);

  // --- attributes
  // The text's default attributes, or null before the first layout.
  const TextEditorCharAttributes* firstInternedAttributes() const { return attributeTable_.first(); }
  // Answers equal attributes that the text has already, or the given ones.
  TextEditorCharAttributes* internAttributes(std::unique_ptr<TextEditorCharAttributes> attributes);
  const TextEditorCharAttributes* addAttributes(const TextEditorCharAttributes& attributes);
  void setDefaultAttributes(const TextEditorCharAttributes& look) { attributeTable_.setDefault(look); }
  void setDefaultHeight(double height);
  // Where stacks stand on their lines, the same for the whole text.
  void setVerticalAlignment(int alignment) { attributeTable_.setVerticalAlignment(alignment); }

  // --- places
  TextEditorLocation startLocation() const { return TextEditorLocation(*this); }
  // At the last paragraph's end mark.
  TextEditorLocation lastParagraphEnd() const;
  // Behind the list label.
  TextEditorLocation paragraphStartLocation(int paragraph) const;
  bool isParagraphEmpty(int paragraph) const;
  bool isInListLabel(const TextEditorLocation& location) const;
  std::optional<TextEditorLocation> findLine(const TextEditorLine* line) const;
  std::optional<TextEditorLocation> locationFromPoint(double x, double y) const;
  std::optional<TextEditorLocation> hitTestColumn(double x, double y, const TextEditorColumn& column) const;
  bool isPointInColumns(const KxGePoint3d& point) const;
  TextEditorColumns& columns() { return columns_; }
  const TextEditorColumns& columns() const { return columns_; }

  // --- searching, with the options of text/model/search_pattern.h
  // Cuts the text to what follows the hit.
  static bool findText(KxString& text, const KxString& pattern, unsigned options);
  // Moves both places to the hit.
  bool findInRange(const KxString& pattern, unsigned options, TextEditorLocation& start,
                   TextEditorLocation& end) const;
  // Those of the whole text that are found one after the other while each is replaced.
  std::vector<TextEditorRange> findAll(const KxString& pattern, unsigned options,
                                       std::wstring_view replacement) const;

  // --- cursor and selection
  TextEditorCursor& cursor() { return cursor_; }
  TextEditorSelection* selection();  // null when nothing is selected
  // The selection, or the cursor when nothing is selected.
  TextEditorSelectionBase* activeSelectionBase();
  bool isSelectionEmpty() const { return anchor_ == active_; }
  const TextEditorLocation& anchor() const { return anchor_; }
  const TextEditorLocation& active() const { return active_; }
  int anchorOffset() const { return anchorOffset_; }
  int activeOffset() const { return activeOffset_; }
  // Does nothing while the model isn't loaded.
  void setSelectionRange(TextEditorLocation anchor, TextEditorLocation active,
                         SelectionNotice notice = SelectionNotice::None);
  // After a layout that may have put the text behind a label on the next line.
  void leaveLabelEnds();
  void setCaret(const TextEditorLocation& caret) { setSelectionRange(caret, caret); }
  // Behind the character that was just inserted at the caret, without counting all those before it.
  void passInserted();
  void deleteSelection();
  // Within a paragraph, and wherever the selection is, which has to be set again then.
  void replaceWords(const TextEditorRange& range, PastedText& words);
  // From the start of a paragraph's text to that of a later one, which stays what it is when they are
  // deleted.
  bool selectsWholeParagraphs() const;
  bool isParagraphFullySelected(int paragraph) const;
  bool isSelectionSingleField() const;
  // Puts the selection on the clipboard, beside what is there in other formats.
  // False when it took nothing.
  bool copyToClipboard(HWND owner) const;
  // Inserts what another text under edit has put there. False when there is nothing that can be used.
  bool pasteFromClipboard(HWND owner, PasteMode mode, bool isDimensionText);
  // At the caret, which comes behind it.
  void insertPastedText(PastedText& text, PasteMode mode);
  // Puts the selected text, or a copy of it, to another place and selects it there. False for a place inside
  // it.
  bool dropSelection(const TextEditorLocation& at, bool copies, bool isDimensionText);
  bool canToggleSuperSubscript() const;
  bool isSuperscriptSelected() const;
  bool isSubscriptSelected() const;

  InplaceTextEditor* editorCallback = nullptr;  // none for a model of its own
  bool autoCaps = false;
  int typingState = 0;       // of the editor; a new selection clears it
  KxString measurementText;  // what a dimension's measured value reads as
  RememberedParagraphFormat rememberedFormat;

 private:
  friend class TextEditorServices;

  void completeLayout();
  // Where the text behind a label begins on the next line. The caret is there then.
  bool isAtLabelEnd(const TextEditorLocation& at) const;
  void repairSelection();
  std::vector<std::uint8_t> selectionRecords() const;

  std::unique_ptr<TextEditorServices> services_;
  std::unique_ptr<KxDbMText> mtext_;
  enum class Copy { IsCurrent, IsOld, IsBeingWritten };
  mutable Copy copy_ = Copy::IsCurrent;
  bool awaitsLayout_ = false;
  KxGeMatrix3d layoutToWorld_;
  AttributeTable attributeTable_;
  OwnedList<TextEditorParagraph> paragraphs_;
  TextEditorColumns columns_{*this};
  TextEditorCursor cursor_{*this};
  TextEditorSelection selection_{*this};
  TextEditorLocation anchor_{*this};
  TextEditorLocation active_{*this};
  int anchorOffset_ = 0;
  int activeOffset_ = 0;
};
