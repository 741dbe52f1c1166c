/*
 * Starts the drags of ruler marks and frame edges and holds what they have in common. The two
 * begin functions choose a drag by the part that was pressed. While an InplaceDrag lives, the
 * mouse is captured and the caret and selection are hidden; its destructor undoes both, so the
 * owner ends a drag by deleting it.
 */
#include "text/editor/input/drag.h"

#include "text/editor/input/drag_tips.h"
#include "text/editor/session.h"
#include "text/view/align_line.h"
#include "text/view/inplace_transient.h"
#include "win/window.h"

namespace {

void showCaretAndSelection(InplaceSession& session, bool shown) {
  for (const InplaceSlot slot : {InplaceSlot::Caret, InplaceSlot::Selection})
    if (TransientObject* drawable = session.transient->drawable(slot)) drawable->visible = shown;
}

}  // namespace

// The undo state is pushed here, before a derived class can change anything, so it holds the text
// as it was before the drag.
InplaceDrag::InplaceDrag(InplaceSession& owner, InplaceUndo action)
    : session(owner), scope_(owner, InplaceUndoScope::FromStart, true) {
  endFormatCopy(session);
  session.undoStack->push(action);
  SetCapture(session.drawingView);
  showCaretAndSelection(session, false);
}

// The body runs before scope_ is destroyed, so the caret and selection are visible again by the
// time the undo scope closes.
InplaceDrag::~InplaceDrag() {
  if (auto* line = session.transient->find<InplaceAlignLine>(InplaceSlot::AlignLine)) line->visible = false;
  showCaretAndSelection(session, true);
  // Another window may have taken the capture during the drag, and that one must keep it.
  if (GetCapture() == session.drawingView) ReleaseCapture();
  hideTip(session);
}

std::unique_ptr<InplaceDrag> beginRulerDrag(InplaceSession& session, InplaceRuler& ruler,
                                            InplaceRuler::Part part, const KxGePoint3d& at) {
  using Part = InplaceRuler::Part;
  // Widths come first because they can be dragged for a dimension's text as well; tabs and indents
  // are turned away for it below.
  switch (part) {
    case Part::ColumnWidth:
      return beginColumnWidthDrag(session, at.x);
    case Part::Gutter:
      return beginGutterDrag(session, at.x);
    case Part::TextWidth:
      return beginTextWidthDrag(session, at.x);
    default:
      break;
  }
  if (session.kind == InplaceSession::Dimension) return nullptr;
  switch (part) {
    case Part::TabStrip:
      return beginTabStopDrag(session, ruler, at);
    case Part::FirstIndent:
    case Part::LeftIndent:
    case Part::RightIndent:
      return beginIndentDrag(session, ruler, part);
    case Part::TabTypeBox:
      // Each press goes on to the next type, and from kTabTypes - 1 back to 0.
      ruler.tabType = (ruler.tabType + 1) % InplaceRuler::kTabTypes;
      session.redraw(true);
      return nullptr;
    default:
      return nullptr;
  }
}

std::unique_ptr<InplaceDrag> beginEdgeDrag(InplaceSession& session, const FrameEdge& edge,
                                           const KxGePoint3d& at) {
  switch (edge.kind) {
    case FrameEdge::ColumnWidth:
      return beginColumnWidthDrag(session, at.x);
    case FrameEdge::TextWidth:
      return beginTextWidthDrag(session, at.x);
    // Edges of any other kind change a height, so they need the column and y instead of x.
    default:
      return beginHeightDrag(session, edge.column, at.y);
  }
}
