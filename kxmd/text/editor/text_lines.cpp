/*
 * Handles a row of single-line texts that are edited in one session. The session's one model holds
 * the current text, while the others rest in their records, each with its MText, its lines and its
 * undo stack. Going to another text, beginning one and removing one all pass through switchToText,
 * which stores the model in the record it leaves and loads the next. writeSegment later puts a
 * stored line into a drawing text; it reads the segments that storeCurrentText made, so that has
 * to run first.
 */
#include "text/editor/text_lines.h"

#include "kxcore/input_state.h"
#include "kxdb/field.h"
#include "text/editor/line_geometry.h"
#include "text/editor/line_text.h"
#include "text/editor/session.h"
#include "text/model/contents_text.h"

InplaceTextLines::InplaceTextLines(InplaceSession& session, KxDbText& edited)
    : text(edited), session_(session) {
  // style_ is a member, so that a style added for the edit stays in the drawing for as long as
  // this object lives.
  TemporaryMText temporary = textToTemporaryMText(edited, style_);
  temporary.text->setLineWeight(0);
  temporary.text->setStaysOnOneLine(true);
  belowBaseline = temporary.belowBaseline;
  InplaceTextRecord& record = records.emplace_back();
  record.text = std::move(temporary.text);
  record.position = textLocation(edited);
}

void InplaceTextLines::storeCurrentText() {
  const TextEditor& model = *session_.model;
  InplaceTextRecord& record = current();
  const KxGiTextStyle style = measuringStyle(text);
  // Such text is aligned at the middle of its ink, not at its baseline. Each line therefore adds
  // half of its own extents: a bottom of -1 and a top of 5 raise the height by 2.
  const bool isMiddle =
      text.horizontalMode() == KxDbText::kMiddle && text.verticalMode() == KxDbText::kBaseline;
  int fieldCount = 0;
  double firstHeight = 0;
  record.segments.clear();
  for (const auto& paragraph : model.paragraphs()) {
    const TextEditorLine& line = *paragraph->lineAt(0);
    // The numbers run on through all paragraphs, because the record has one field whose children
    // belong to all of its lines. writeSegment looks them up by these numbers.
    const KxString segment =
        singleLineString(line, [&](const TextEditorFragment&) { return fieldPlaceholder(fieldCount++); });
    double height = line.peakBase();
    if (isMiddle) {
      const LineExtents extents = measureLine(style, singleLineString(line));
      height += (extents.bottom + extents.top) / 2;
    }
    // The first line stands exactly at the record's position, and the others are placed by their
    // difference from it: heights of 1 and -3 put the second line at -4 along the text's y
    // direction.
    if (record.segments.empty()) firstHeight = height;
    record.segments.push_back({segment, record.position + directionsOf(text).y * (height - firstHeight)});
  }
  // The matrix and the column box let textAt find this text when the model holds another one.
  record.layoutToWorld = model.layoutToWorld();
  if (const TextEditorColumn* column = model.columns().column(0)) record.column = column->extents;
  copyMTextProperties(*model.mtext(), *record.text, true, false);
  copyMTextContentsWithFields(*model.mtext(), *record.text, PercentSigns::Keep);
}

void InplaceTextLines::switchToText(int index, CaretAt caret) {
  // Has to come first, while the model and currentIndex still belong to the text that is left.
  storeCurrentText();
  current().undoStack = std::move(session_.undoStack);
  currentIndex = index;
  // Leaves the record without a stack while its text is current. The index must be in range and
  // its record must own a stack, as nothing here checks either.
  session_.undoStack = std::move(current().undoStack);
  session_.undoStack->endRun();
  TextEditor& model = *session_.model;
  model.loadFromMText(*current().text, PercentSigns::Keep);
  session_.display.switchText();
  session_.redraw(true);
  // Start and End put both ends of the selection in one place. Everywhere takes neither special
  // case, so the anchor is at the start and the active end behind the last character.
  const TextEditorLocation anchor = caret == CaretAt::End ? model.lastParagraphEnd() : model.startLocation();
  const TextEditorLocation active =
      caret == CaretAt::Start ? model.startLocation() : model.lastParagraphEnd();
  model.setSelectionRange(anchor, active, SelectionNotice::RefreshAndSyncAttributes);
}

bool InplaceTextLines::switchText(CaretWay way, CaretAt caret) {
  if (!isTextEntry || (way == CaretWay::On ? isLast() : isFirst())) return false;
  // The test above keeps the index within the row.
  switchToText(currentIndex + (way == CaretWay::On ? 1 : -1), caret);
  return true;
}

void InplaceTextLines::removeCurrentText() {
  // There must be a text before this one. The switch comes before the erase, so that model and
  // session have let go of the record, and the new index stays valid because only later records
  // move up.
  const int removed = currentIndex;
  switchToText(removed - 1, CaretAt::End);
  records.erase(records.begin() + removed);
}

std::optional<int> InplaceTextLines::textAt(int x, int y) const {
  for (int i = 0; i < static_cast<int>(records.size()); ++i) {
    const InplaceTextRecord& record = records[static_cast<std::size_t>(i)];
    // Each text has its own layout, so the pixel is carried into the coordinates of each record in
    // turn before its box is asked. The first hit counts, and the current text is left out.
    const KxGeMatrix3d toWorld =
        session_.display.displayTransformAbout(record.position) * record.layoutToWorld;
    const auto at = InplaceDisplay::pointUnder(x, y, toWorld, record.column.origin.z);
    if (i != currentIndex && at && record.column.contains(at->x, at->y)) return i;
  }
  return std::nullopt;
}

void InplaceTextLines::beginText(const KxGePoint3d& at) {
  InplaceTextRecord& record = records.emplace_back();
  record.position = at;
  record.text = std::make_unique<KxDbMText>();
  record.text->setStaysOnOneLine(true);
  // The first text lends its look to all later ones. This and the stack below have to be ready
  // before switchToText, which loads the MText and hands the stack to the session.
  copyMTextProperties(*records.front().text, *record.text, true, false);
  record.text->setContents(L"\\pxse1;\\P");
  record.undoStack = std::make_unique<InplaceUndoStack>(session_);
  switchToText(static_cast<int>(records.size()) - 1, CaretAt::Start);
  session_.model->commitContents();  // moves it to its place
}

void InplaceTextLines::click(int x, int y) {
  if (vredIsPressAlt()) {
    if (const auto index = textAt(x, y)) switchToText(*index, CaretAt::Start);
    return;
  }
  // The new text lies in the plane of the edited one. The point found is in the plane's
  // coordinates, so it is carried back to the world before a text begins there.
  const KxGeMatrix3d plane =
      KxGeMatrix3d::translation(text.position().asVector()) * KxGeMatrix3d::planeToWorld(text.normal());
  if (const auto at = InplaceDisplay::pointUnder(x, y, plane, 0)) beginText(plane * *at);
}

bool InplaceTextLines::writeSegment(KxDbText& target, int record, int segment) const {
  const InplaceTextRecord& from = records[static_cast<std::size_t>(record)];
  KxString contents = from.segments[static_cast<std::size_t>(segment)].text;
  foldUnicodeEscapesInString(contents);

  KxDbObjectId fieldId;
  from.text->getField(L"TEXT", fieldId);
  const KxDbObjectPointer<KxDbField> field(fieldId);
  KxArray<KxDbField*> fields;
  std::wstring numbered;
  // Numbers the fields of this line anew from 0, since the target gets only those. A line with
  // placeholders 2 and 3 is written with 0 and 1 and a list of two fields. A placeholder without a
  // child is copied as plain characters.
  for (std::wstring_view rest = contents.view(); !rest.empty();) {
    const auto place = readFieldPlaceholder(rest);
    KxDbField* child = nullptr;
    const bool isField = place && field && field->getChild(place->number, child) == Kstx::eOk;
    const auto length = static_cast<std::size_t>(place ? place->length : 1);
    if (isField) {
      numbered += fieldPlaceholder(fields.length()).view();
      fields.append(kxdbConvertField(child));
      child->close();
    } else {
      numbered += rest.substr(0, length);
    }
    rest.remove_prefix(length);
  }
  if (!fields.isEmpty()) return kxdbSetContentsWithFields(&target, numbered, fields) == Kstx::eOk;
  // A target that already shows this string is not written again. False here means only that the
  // text has no fields, not that something failed.
  if (target.textString() == numbered.c_str() && !target.hasFields()) return false;
  if (target.hasFields()) target.removeField(L"TEXT");
  target.setTextString(numbered);
  return false;
}
