#pragma once

#include <memory>

#include "text/editor/undo_scope.h"
#include "text/editor/undo_stack.h"
#include "text/view/frames.h"
#include "text/view/ruler.h"

// A mark of the ruler or an edge of the frame that the mouse moves. The whole drag is one step for Undo.
class InplaceDrag {
 public:
  virtual ~InplaceDrag();
  InplaceDrag(const InplaceDrag&) = delete;
  InplaceDrag& operator=(const InplaceDrag&) = delete;

  virtual void move(const KxGePoint3d& at) = 0;
  virtual unsigned cursor() const = 0;

 protected:
  InplaceDrag(InplaceSession& owner, InplaceUndo action);

  InplaceSession& session;

 private:
  InplaceUndoScope scope_;
};

// None where the press itself was all.
std::unique_ptr<InplaceDrag> beginRulerDrag(InplaceSession& session, InplaceRuler& ruler,
                                            InplaceRuler::Part part, const KxGePoint3d& at);
std::unique_ptr<InplaceDrag> beginEdgeDrag(InplaceSession& session, const FrameEdge& edge,
                                           const KxGePoint3d& at);
std::unique_ptr<InplaceDrag> beginTabStopDrag(InplaceSession& session, InplaceRuler& ruler,
                                              const KxGePoint3d& at);
std::unique_ptr<InplaceDrag> beginIndentDrag(InplaceSession& session, InplaceRuler& ruler,
                                             InplaceRuler::Part part);
std::unique_ptr<InplaceDrag> beginColumnWidthDrag(InplaceSession& session, double x);
std::unique_ptr<InplaceDrag> beginGutterDrag(InplaceSession& session, double x);
std::unique_ptr<InplaceDrag> beginTextWidthDrag(InplaceSession& session, double x);
std::unique_ptr<InplaceDrag> beginHeightDrag(InplaceSession& session, int column, double y);
