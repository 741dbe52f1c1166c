/*
 * Runs one in-place edit of a dimension's text, from opening to writing back. The dimension's
 * block is recomputed first, because the place and look of the edited text are taken from the text
 * in it. loadModel turns the dimension into a laid-out model, scoped objects change what the view
 * shows meanwhile, and writeBack turns the model into dimension settings again. The session's
 * annotation factor links heights in the dimension to heights in the model, so it must be set
 * before loading and stay the same until writing.
 */
#include "access/annotation.h"
#include "access/host_view.h"
#include "access/resource_scope.h"
#include "kxcore/drawing_view.h"
#include "kxdb/block.h"
#include "kxdb/dimension.h"
#include "kxdb/field.h"
#include "kxdb/open.h"
#include "kxdb/text_style.h"
#include "text/editor/dimension_contents.h"
#include "text/editor/drawables.h"
#include "text/editor/edited_object.h"
#include "text/editor/external_editor.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/view_scopes.h"
#include "text/editor/visible_text.h"
#include "text/model/contents_text.h"
#include "text/model/tolerance.h"
#include "text/view/input_session.h"
#include "text/view/transformed_drawable.h"

// Edits of what a dimension says.

namespace {

// The texts of a block can't be seen while one of them is edited in their place.
class HiddenTexts {
 public:
  explicit HiddenTexts(KxDbObjectId block) : block_(block) { show(KxDb::kInvisible); }
  ~HiddenTexts() { show(KxDb::kVisible); }
  HiddenTexts(const HiddenTexts&) = delete;
  HiddenTexts& operator=(const HiddenTexts&) = delete;

 private:
  // A null block id opens no block, so the loop runs over an empty array and nothing changes; an
  // edit without preview relies on that.
  void show(KxDb::Visibility visibility) const {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(block_);
    for (const KxDbObjectId id : block ? block->entityIds() : KxArray<KxDbObjectId>())
      if (const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite); text) text->setVisibility(visibility);
  }

  const KxDbObjectId block_;
};

// Shows the lines and arrows of a dimension that is being made, since no drawing does.
class ShownParts {
 public:
  ShownParts(KxDbObjectId blockId, const InplaceDisplay& display)
      : surface_(surfaceOf(currentDrawingView())) {
    constexpr int kNoGroup = 0, kOptions = 0x20;
    const KxDbObjectPointer<KxDbBlockTableRecord> block(blockId);
    for (const KxDbObjectId id : block&& surface_ ? block->entityIds() : KxArray<KxDbObjectId>()) {
      KxDbObjectPointer<KxDbEntity> part(id);
      // The text is left out, since the edited model is drawn in its place.
      if (!part || part->isKindOf(KxDbMText::desc())) continue;
      shown_.push_back(std::make_unique<KxTansformGiDrawable>(*part.get(), display.displayTransform()));
      parts_.push_back(std::move(part));
      surface_->addTransient(shown_.back().get(), kNoGroup, kOptions);
    }
  }
  ~ShownParts() {
    // Without a surface nothing was added to shown_, so the null pointer isn't used here.
    for (const auto& part : shown_) surface_->removeTransient(part.get(), 0);
  }
  ShownParts(const ShownParts&) = delete;
  ShownParts& operator=(const ShownParts&) = delete;

 private:
  IKstxDrawingSurface* const surface_;
  // Members are destroyed in reverse order, so the drawables in shown_ go before the entities that
  // they were made from.
  std::vector<KxDbObjectPointer<KxDbEntity>> parts_;
  std::vector<std::unique_ptr<KxTansformGiDrawable>> shown_;
};

// The text of the dimension's block; one like the dimension when that shows none.
std::unique_ptr<KxDbMText> shownText(const KxDbDimension& dimension, double annotationFactor) {
  auto text = std::make_unique<KxDbMText>();
  const KxDbObjectPointer<KxDbBlockTableRecord> block(dimension.dimBlockId());
  for (const KxDbObjectId id : block ? block->entityIds() : KxArray<KxDbObjectId>())
    if (const KxDbObjectPointer<KxDbMText> part(id); part) {
      copyMTextProperties(*part, *text, false, false);
      return text;
    }
  text->setLocation(dimension.textPosition());
  text->setNormal(dimension.normal());
  text->setTextStyle(dimension.dimtxsty());
  // A dimtxt of 2.5 with a factor of 2 gives 5; a product of zero leaves the new text's own
  // height.
  if (const double height = dimension.dimtxt() * annotationFactor; !isZero(height))
    text->setTextHeight(height);
  return text;
}

void loadModel(InplaceSession& session, const KxDbDimension& dimension) {
  auto [contents, fields] = takeContents(dimension, dimensionContents(dimension));
  // Percent signs and Unicode escapes are dealt with before the value goes in, so that the places
  // that expand remembers still fit the contents that are laid out.
  contents = escapePercentSigns(contents, fields.length());
  foldUnicodeEscapesInString(contents);
  session.dimensionText.measured = dimension.measurementText();
  session.dimensionText.expand(contents, false);
  const std::unique_ptr<KxDbMText> text = shownText(dimension, session.annotationFactor);
  fields.isEmpty() ? text->setContents(contents) : text->setContents(contents, fields);
  session.model = std::make_unique<TextEditor>();
  session.model->editorCallback = &session;
  session.model->measurementText = session.dimensionText.measured;
  session.model->loadFromMText(*text, PercentSigns::Keep);
}

double factorOf(const KxDbDimension& dimension) {
  if (!isAnnotative(&dimension)) return isZero(dimension.dimscale()) ? 1 : dimension.dimscale();
  const auto scale = getObjectAnnotationScale(&dimension);
  // A scale of 0.02 gives a factor of 50; a missing or zero scale gives 1.
  return scale && !isZero(*scale) ? 1 / *scale : 1;
}

void writeBack(const InplaceSession& session, KxDbDimension& dimension) {
  const TextEditor& model = *session.model;
  const KxDbMText& text = *model.mtext();
  dimension.setTextAttachment(text.attachment());
  dimension.setTextWidth(text.width());
  if (text.textStyle() != dimension.dimtxsty()) dimension.setDimtxsty(text.textStyle());
  const KxDbObjectPointer<KxDbTextStyleTableRecord> style(text.textStyle());
  const double height = text.textHeight() / session.annotationFactor;
  // A style with a height of its own decides the size of the letters, so dimtxt is written only
  // when the style's height is zero.
  if (style && isZero(style->textSize()) && !isZero(height) && !isSame(height, dimension.dimtxt()))
    dimension.setDimtxt(height);

  TakenContents taken = takeContents(text, rawContents(text));
  taken.contents = session.dimensionText.restored(taken.contents, taken.fields.length());
  // Trimming comes after restored, because until then the paragraph's end that stands for the
  // dimension line looks like any other break and could be trimmed with them.
  trimTrailingBreaks(model, taken.contents);
  setDimensionContents(dimension, taken);
}

}  // namespace

int KxEdInplaceTextEditor::editDimensionText(KxDbDimension* dimension, bool preview) {
  if (!dimension || session_) return kTextNotEdited;
  exitKey_ = -1;
  endsCellEditing_ = true;
  // A busy host also answers kTextEdited, so that result alone doesn't prove that the text has
  // changed.
  if (!isHostDocumentIdle()) return kTextEdited;
  if (const auto program = externalEditor()) return runExternalEditor(*program, *dimension), kTextEdited;
  for (TextEditHandler* handler : editHandlers_)
    if (const int result = handler->editDimension(*this, *dimension, preview);
        result != TextEditHandler::kNotTaken)
      return result;

  const ResourceModuleScope resources;
  InplaceSession session(*this, InplaceSession::Dimension);
  if (!dimension->recomputeDimBlock(true)) return kTextNotEdited;
  session.annotationFactor = factorOf(*dimension);
  loadModel(session, *dimension);
  if (!session.model->isLoaded()) return kTextNotEdited;

  const VisibleChanges changes;
  const KxDbObjectId block = dimension->dimBlockId();
  EditedObject edited(*dimension, preview);
  const HiddenTexts hidden(preview ? block : KxDbObjectId());
  std::optional<ShownParts> parts;
  if (preview && !edited.isInDrawing()) parts.emplace(block, session.display);
  const ViewEditingMode mode;
  session.display.placeInitialCaret(false);
  addDrawables(session);
  session.undoStack = std::make_unique<InplaceUndoStack>(session);
  session.tip.create(CWnd::FromHandle(session.drawingView));
  session.writeTyped = [&](KxArray<KxDbEntity*>& newTexts) {
    writeForCopy(*dimension, newTexts, [&](KxDbDimension& target) {
      writeBack(session, target);
      target.recomputeDimBlock(true);
    });
  };
  session.show();
  session.runInput();
  // The parts hold pointers to entities of the block, so they are let go before the dimension is
  // reopened and its block recomputed.
  parts.reset();

  if (!edited.reopen() || !session.modified) return kTextNotEdited;
  if (session.undoStack->hasEntries()) {
    session.model->foldUnicodeEscapes();
    writeBack(session, *dimension);
  } else {  // it reads as it did, whatever the value looks like
    // An empty text is read as "<>" here, and setDimensionContents makes it empty again; fields
    // that were taken out are handed back by the same call.
    setDimensionContents(*dimension, takeContents(*dimension, dimensionContents(*dimension)));
  }
  dimension->recomputeDimBlock(true);
  return kTextEdited;
}
