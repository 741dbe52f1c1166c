/*
 * Runs the edit of a single-line text from the call to the written result. editText checks whether
 * an edit can start, load fills a session with the lines, the undo stack and the model, and run
 * keeps the user in it until he leaves. The lines are then read back, either into the one text
 * that was given or, when the caller passed a set, into one text for each segment that isn't
 * empty. Nothing is read back unless the text could be reopened and the session is marked as
 * modified.
 */
#include "access/annotation.h"
#include "kxdb/attribute.h"
#include "text/commands/dialogs/text_dialog.h"
#include "text/editor/drawables.h"
#include "text/editor/edited_object.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/line_geometry.h"
#include "text/editor/session.h"
#include "text/editor/text_lines.h"
#include "text/editor/view_scopes.h"
#include "text/view/input_session.h"

// Edits of single-line texts and attributes, which a multiline text stands in for.

namespace {

// The texts that the user types, for the caller. The first is the one he began with.
class TypedTexts {
 public:
  TypedTexts(KxDbText& first, KxArray<KxDbText*>& texts) : first_(&first), texts_(texts) {}
  // Deletes the first text unless take has handed it over. A text that came with a set is
  // therefore gone when the edit is refused, given up or leaves the first segment empty, and the
  // caller must not use it again.
  ~TypedTexts() { delete first_; }
  TypedTexts(const TypedTexts&) = delete;
  TypedTexts& operator=(const TypedTexts&) = delete;

  // All lines that have any text.
  void take(const InplaceTextLines& lines, double rotation) {
    for (int record = 0; record < static_cast<int>(lines.records.size()); ++record) {
      const auto& segments = lines.records[static_cast<std::size_t>(record)].segments;
      for (int i = 0; i < static_cast<int>(segments.size()); ++i) {
        if (segments[static_cast<std::size_t>(i)].text.isEmpty()) continue;
        const bool isFirst = record == 0 && i == 0;
        // The very first segment goes into the text that the edit began with, the others into
        // clones. If that segment is empty, the first text stays here and is deleted later.
        KxDbText* text =
            isFirst ? std::exchange(first_, nullptr) : like(lines.text, positionOf(lines, record, i));
        texts_.append(text);
        text->setRotation(rotation);
        lines.writeSegment(*text, record, i);
      }
    }
  }

 private:
  // Upside down, lines follow each other upwards.
  static KxGePoint3d positionOf(const InplaceTextLines& lines, int record, int segment) {
    const auto& segments = lines.records[static_cast<std::size_t>(record)].segments;
    const KxGePoint3d at = segments[static_cast<std::size_t>(segment)].position;
    const KxGePoint3d first = segments.front().position;
    // Mirrors the place about the first segment: with that at y = 10 and this one at y = 7, the
    // text goes to 10 + (10 - 7) = 13.
    return measuringStyle(lines.text).isUpsideDown() && !lines.text.isMirroredInY() ? first + (first - at)
                                                                                    : at;
  }

  static KxDbText* like(const KxDbText& model, const KxGePoint3d& at) {
    auto* text = static_cast<KxDbText*>(model.clone());
    const bool isFree =
        model.horizontalMode() == KxDbText::kLeft && model.verticalMode() == KxDbText::kBaseline;
    if (isAlignedOrFitted(model)) {
      text->setPosition(at);
      // Both points move by the same amount, which keeps the span between them. With a model from
      // (0, 0) to (10, 0), a line at (0, -5) ends at (10, -5).
      text->setAlignmentPoint(at + (model.alignmentPoint() - model.position()));
    } else if (isFree) {
      text->setPosition(at);
    } else {
      text->setAlignmentPoint(at);
    }
    return text;
  }

  KxDbText* first_;  // until the set has it
  KxArray<KxDbText*>& texts_;
};

void run(InplaceSession& session) {
  // Lasts until runInput returns, because it ends with this function.
  const ViewEditingMode mode;
  session.display.placeInitialCaret(true);
  addDrawables(session);
  session.model->commitContents();  // moves it to its place
  session.show();
  session.runInput();
}

bool load(InplaceSession& session, KxDbText& text, unsigned options) {
  session.textOptions = options;
  // Has to exist before the model, which loads from the current line. No numbering is made here,
  // so snapshots of this edit hold no list states.
  session.lines = std::make_unique<InplaceTextLines>(session, text);
  session.undoStack = std::make_unique<InplaceUndoStack>(session);
  session.model = std::make_unique<TextEditor>();
  session.model->editorCallback = &session;
  session.model->loadFromMText(*session.lines->current().text, PercentSigns::Keep);
  return session.model->isLoaded();
}

}  // namespace

int KxEdInplaceTextEditor::editText(KxDbText* text, KxArray<KxDbText*>* textSet, bool commitEmpty,
                                    unsigned textOptions) {
  if (!text) return kTextNotEdited;
  std::optional<TypedTexts> typed;
  // Set up ahead of the checks below, so that their early returns dispose of the text too. It is
  // also declared before the session and so destroyed after it, as the session's lines are built
  // on this text.
  if (textSet) typed.emplace(*text, *textSet);
  if (session_) return kTextNotEdited;
  exitKey_ = -1;
  endsCellEditing_ = true;
  if (!isHostDocumentIdle()) return kTextEdited;
  if (!textSet && editInTextDialog(*text)) return kTextEdited;

  const double rotation = text->rotation();
  // The rotation is zero only during the edit; take gives the remembered one to each text that it
  // hands over.
  if (textSet && isAnnotativeById(text->textStyle()) && isPaperOriented(text->textStyle()))
    text->setRotation(0);
  InplaceSession session(*this, InplaceSession::SingleLine);
  if (!load(session, *text, textOptions)) return kTextNotEdited;
  session.lines->isTextEntry = textSet != nullptr;

  const VisibleChanges changes;
  EditedObject edited(*text);
  session.writeTyped = [&](KxArray<KxDbEntity*>& newTexts) {
    session.lines->storeCurrentText();
    if (!textSet) {
      writeForCopy(*text, newTexts, [&](KxDbText& target) { session.lines->writeSegment(target, 0, 0); });
      return;
    }
    KxArray<KxDbText*> lines;
    // Works on a clone, since TypedTexts gives away or deletes its first text while the edit still
    // needs the real one.
    TypedTexts(*static_cast<KxDbText*>(text->clone()), lines).take(*session.lines, rotation);
    for (KxDbText* line : lines) newTexts.append(line);
  };
  run(session);

  const bool mayBeEmpty = commitEmpty || !edited.isInDrawing() || text->isKindOf(KxDbAttribute::desc());
  if (!edited.reopen() || !session.modified) return kTextNotEdited;
  session.lines->storeCurrentText();
  if (typed) {
    typed->take(*session.lines, rotation);
    return kTextEdited;
  }
  // An emptied text in the drawing keeps its old words, unless it is an attribute or the caller
  // allowed empty results.
  if (!mayBeEmpty && session.lines->records.front().segments.front().text.isEmpty()) {
    tellOfKeptWords();
    return kTextNotEdited;
  }
  session.lines->writeSegment(*text, 0, 0);
  return kTextEdited;
}
