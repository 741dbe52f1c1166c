#pragma once

#include <memory>
#include <vector>

#include "kxdb/mtext.h"
#include "kxdb/text.h"
#include "text/editor/input/caret_steps.h"
#include "text/editor/temporary_mtext.h"
#include "text/editor/undo_stack.h"
#include "text/model/columns.h"

class InplaceSession;
class KxGiTextStyle;

// One of the texts that are typed one after the other, as it was when the user last left it.
struct InplaceTextRecord {
  // A line, which becomes a text of its own.
  struct Segment {
    KxString text;
    KxGePoint3d position;
  };

  std::unique_ptr<KxDbMText> text;
  KxGePoint3d position;  // where the text is aligned
  std::vector<Segment> segments;
  std::unique_ptr<InplaceUndoStack> undoStack;  // the session has that of the current text
  KxGeMatrix3d layoutToWorld;
  TextEditorColumnBox column;
};

// What an edit of single-line text has besides the model.
class InplaceTextLines {
 public:
  InplaceTextLines(InplaceSession& session, KxDbText& text);

  InplaceTextRecord& current() { return records[static_cast<std::size_t>(currentIndex)]; }
  bool isFirst() const { return currentIndex == 0; }
  bool isLast() const { return currentIndex + 1 == static_cast<int>(records.size()); }

  // Writes what the user sees into the current record.
  void storeCurrentText();
  enum class CaretAt { Start, End, Everywhere };
  void switchToText(int index, CaretAt caret);
  // To the one before or behind it; false at the ends of the row and where there is none.
  bool switchText(CaretWay way, CaretAt caret);
  // The caret goes back to the text before it.
  void removeCurrentText();
  // With Alt goes to the text at the pixel, else begins another one there.
  void click(int x, int y);
  // Moves the lines to where the texts will stand, before each layout.
  void layOut();

  // Answers whether the text got fields.
  bool writeSegment(KxDbText& target, int record, int segment) const;

  KxDbText& text;            // gives all lines their format
  bool isTextEntry = false;  // the user goes on to further texts
  double belowBaseline = 0;  // how deep the font reaches, where the text stands on its lower end
  std::vector<InplaceTextRecord> records;
  int currentIndex = 0;

 private:
  std::optional<int> textAt(int x, int y) const;
  void beginText(const KxGePoint3d& at);
  void layOutAligned(const KxGiTextStyle& style);
  void layOutFitted(const KxGiTextStyle& style);
  void layOutFree(const KxGiTextStyle& style);
  // By the way from where the text is aligned to the upper left corner of its first line.
  void place(double dx, double dy, double height);

  InplaceSession& session_;
  TemporaryTextStyle style_;
};
