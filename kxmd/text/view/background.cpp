/*
 * Fills the areas behind an edited text. InplaceBackground covers the drawing under the columns,
 * but only when isNeeded finds a reason, and can also mark the measured value of a dimension.
 * InplaceMtextBackground draws the fill that belongs to the text object itself, with the object's
 * own colour or that of the view. The column boxes are filled without a transform set here,
 * whereas the text's fill and the placeholder each set one first.
 */
#include "text/view/background.h"

#include "access/annotation.h"
#include "access/variables.h"
#include "access/view_background.h"
#include "kxdb/screen_color.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/text_lines.h"
#include "text/view/shapes.h"

namespace {

constexpr KxCmEntityColor kPlaceholderBlue = rgbColor(0x6767CB);

bool isPlaceholder(const TextEditorFragment& fragment) {
  return fragment.kind() == TextEditorFragment::kKeptCode ||
         (fragment.stack() && fragment.stack()->holdsMeasurement);
}

// A line whose style has it along the paper is edited like that, whatever then lies under it.
bool isFixedTextStyle(const InplaceSession& session) {
  // Without session.lines there is no style to ask, and the text counts as not fixed.
  return session.lines && isPaperOriented(session.lines->text.textStyle());
}

}  // namespace

InplaceBackground::InplaceBackground(InplaceSession& owner) : TransientObject(owner) {
  // A colour given to the editor wins; otherwise the editor is asked to fill in color_.
  if (const auto given = owner.editor.backgroundColor())
    color_ = colorFromScreen(*given);
  else
    owner.editor.editorBackgroundColor(color_);
}

// A text in its place stays in its surroundings, except in a cell.
bool InplaceBackground::isNeeded() const {
  constexpr int kReadable = 2;  // of MTEXTFIXED
  // One of these reasons is enough. MTEXTFIXED counts only together with a style that lies along
  // the paper.
  return !session.display.isIdentity() || session.isTableCell ||
         (session.textOptions & kHidesDrawingBehind) ||
         (integerVariable(L"MTEXTFIXED") == kReadable && isFixedTextStyle(session));
}

void InplaceBackground::draw(KxGiViewportDraw& view) {
  if (!visible || !isNeeded()) return;
  view.subEntityTraits().setTrueColor(color_);
  view.subEntityTraits().setFillType(kKxGiFillAlways);
  const TextEditorColumns& columns = session.model->columns();
  for (int i = 0; i < columns.count(); ++i) {
    const TextEditorColumn& column = *columns.column(i);
    // A single column is filled over its extents only, several over their whole frames.
    const TextEditorColumnBox& box = columns.count() == 1 ? column.extents : column.frame;
    fillBox(view.geometry(), ShapeBox{box.origin, box.width, box.height}.grownBy(pixelLength()));
  }
}

void InplaceMtextBackground::subViewportDraw(KxGiViewportDraw* view) {
  constexpr int kCorners = 4, kPoints = 5;  // the first corner comes again
  const KxDbMText& text = *session.model->mtext();
  KxArray<KxGePoint3d> points;
  // Without points there is nothing to fill, and the view's traits stay untouched.
  if (kxdbGetBackgroundFillPoints(&text, points, KxGeVector3d::kZAxis) != Kstx::eOk) return;
  view->subEntityTraits().setTrueColor(text.useBackgroundColorOn() ? viewBackgroundColor()
                                                                   : text.getBackgroundFillColor());
  view->subEntityTraits().setFillType(kKxGiFillAlways);
  const KxGiModelTransform transform(view->geometry(), session.display.displayTransform());
  // Each area takes five points, of which four are drawn: ten points give polygons from 0 and from
  // 5. The bound keeps a cut-off group from being read past its end.
  for (int i = 0; i + kCorners <= points.length(); i += kPoints)
    view->geometry().polygon(kCorners, &points[i]);
}

void InplaceBackground::highlightPlaceholder(KxGiViewportDraw& view) const {
  if (session.kind != InplaceSession::Dimension) return;
  const TextEditorColumn* column = session.model->columns().column(0);
  for (const auto& paragraph : session.model->paragraphs())
    for (const auto& line : paragraph->lines)
      for (const auto& fragment : line->fragments) {
        // The first column is needed for the height of its plane, so without it nothing is marked.
        if (!isPlaceholder(*fragment) || !column) continue;
        const KxGiModelTransform transform(view.geometry(), session.model->layoutToWorld());
        view.subEntityTraits().setTrueColor(kPlaceholderBlue);
        view.subEntityTraits().setFillType(kKxGiFillAlways);
        // Returning here ends all three loops, so only the first placeholder is marked.
        return fillBox(
            view.geometry(),
            {{fragment->x(), line->top(), column->frame.origin.z}, fragment->advance(), line->height()});
      }
}
