#include "text/editor/input/drag.h"
#include "text/editor/input/drag_tips.h"
#include "text/editor/session.h"
#include "text/model/tolerance.h"
#include "text/view/align_line.h"
#include "text/view/inplace_transient.h"
#include "text/view/ruler_place.h"
#include "win/cursor.h"

// Indents and tab stops.

namespace {

InplaceAlignLine* alignLineOf(const InplaceSession& session) {
  return session.transient->find<InplaceAlignLine>(InplaceSlot::AlignLine);
}

struct ParagraphRange {
  int first;
  int last;
};

ParagraphRange selectedParagraphs(const TextEditor& model) {
  const auto [first, last] = std::minmax(model.anchor().paragraph, model.active().paragraph);
  return {first, last};
}

struct Indent {
  InplaceUndo action;
  InplaceAlignLine::Kind line;
  double TextEditorParagraphFormat::*member;
  void (*showTip)(InplaceSession&);
};

const Indent& indentOf(InplaceRuler::Part part) {
  static constexpr Indent kFirst{InplaceUndo::FirstIndent, InplaceAlignLine::FirstIndent,
                                 &TextEditorParagraphFormat::firstIndent, showFirstIndentTip};
  static constexpr Indent kLeft{InplaceUndo::ParagraphIndent, InplaceAlignLine::LeftIndent,
                                &TextEditorParagraphFormat::leftIndent, showLeftIndentTip};
  static constexpr Indent kRight{InplaceUndo::RightIndent, InplaceAlignLine::RightIndent,
                                 &TextEditorParagraphFormat::rightIndent, showRightIndentTip};
  return part == InplaceRuler::Part::FirstIndent  ? kFirst
         : part == InplaceRuler::Part::LeftIndent ? kLeft
                                                  : kRight;
}

class IndentDrag final : public InplaceDrag {
 public:
  IndentDrag(InplaceSession& owner, const InplaceRuler& ruler, InplaceRuler::Part part)
      : InplaceDrag(owner, indentOf(part).action), ruler_(ruler), part_(part) {
    indentOf(part).showTip(session);
    if (InplaceAlignLine* line = alignLineOf(session)) line->show(indentOf(part).line);
    session.redraw(false);
  }

  void move(const KxGePoint3d& at) override {
    const TextEditorParagraphFormat& format = session.model->anchor().getParagraph()->format;
    const double indent = limited(ruler_.snapPosition(at.x), format);
    const auto member = indentOf(part_).member;
    if (isSame(indent, format.*member)) return;
    const auto [first, last] = selectedParagraphs(*session.model);
    for (int p = first; p <= last; ++p) {
      if (session.numbering) session.numbering->setIndentAcrossLevel(p, member, indent);
      session.model->paragraphAt(p)->format.*member = indent;
    }
    session.model->commitContents();
    indentOf(part_).showTip(session);
  }

  unsigned cursor() const override { return IDC_ARROW; }

 private:
  // The text keeps some width between its indents.
  double limited(double position, const TextEditorParagraphFormat& format) const {
    const double width = shownColumn(*session.model).frame.width;
    if (part_ != InplaceRuler::Part::RightIndent) return std::min(position, width - format.rightIndent);
    return width - std::min(std::max(position, format.leftIndent), width);
  }

  const InplaceRuler& ruler_;
  const InplaceRuler::Part part_;
};

class TabStopDrag final : public InplaceDrag {
 public:
  TabStopDrag(InplaceSession& owner, const InplaceRuler& ruler, const KxGePoint3d& at)
      : InplaceDrag(owner, InplaceUndo::TabStop), ruler_(ruler), range_(selectedParagraphs(*owner.model)) {
    const std::optional<int> hit = ruler.tabStopAt(at.x, at.y);
    dragged_ = hit ? session.model->paragraphAt(range_.first)->format.tabStops[*hit]
                   : TextEditorTabStop{ruler.snapPosition(at.x), static_cast<unsigned>(ruler.tabType)};
    for (int p = range_.first; p <= range_.last; ++p)
      others_.push_back(without(session.model->paragraphAt(p)->format.tabStops, dragged_.position));
    place(dragged_.position);
  }

  // Away from the strip the tab stop is gone, until it comes back.
  void move(const KxGePoint3d& at) override {
    if (ruler_.isOnTabStrip(at.x, at.y))
      place(ruler_.snapPosition(at.x));
    else
      takeAway();
  }

  unsigned cursor() const override { return IDC_ARROW; }

 private:
  static TextEditorTabStops without(const TextEditorTabStops& stops, double position) {
    TextEditorTabStops others;
    for (const TextEditorTabStop& stop : stops)
      if (!isSame(stop.position, position)) others.add(stop.position, stop.type);
    return others;
  }

  void place(double position) {
    for (int p = range_.first; p <= range_.last; ++p) {
      TextEditorTabStops stops = without(others_[static_cast<std::size_t>(p - range_.first)], position);
      stops.add(position, dragged_.type);
      give(p, stops);
    }
    if (InplaceAlignLine* line = alignLineOf(session)) {
      line->tabPosition = position;
      line->show(InplaceAlignLine::TabStop);
    }
    session.model->commitContents();
    showTabTip(session, position);
  }

  void takeAway() {
    for (int p = range_.first; p <= range_.last; ++p)
      give(p, others_[static_cast<std::size_t>(p - range_.first)]);
    if (InplaceAlignLine* line = alignLineOf(session)) line->visible = false;
    session.model->commitContents();
    hideTip(session);
  }

  void give(int paragraph, const TextEditorTabStops& stops) {
    if (session.numbering) session.numbering->setTabStopsAcrossLevel(paragraph, stops);
    session.model->paragraphAt(paragraph)->format.tabStops = stops;
  }

  const InplaceRuler& ruler_;
  const ParagraphRange range_;
  TextEditorTabStop dragged_;
  std::vector<TextEditorTabStops> others_;  // of each selected paragraph
};

}  // namespace

std::unique_ptr<InplaceDrag> beginIndentDrag(InplaceSession& session, InplaceRuler& ruler,
                                             InplaceRuler::Part part) {
  return std::make_unique<IndentDrag>(session, ruler, part);
}

std::unique_ptr<InplaceDrag> beginTabStopDrag(InplaceSession& session, InplaceRuler& ruler,
                                              const KxGePoint3d& at) {
  return std::make_unique<TabStopDrag>(session, ruler, at);
}
