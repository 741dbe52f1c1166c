#pragma once

#include <map>
#include <memory>
#include <vector>

#include "host/kxgs/gs_view.h"

class Document;
class KxDbDatabase;

// The views in which a surface shows its drawing: the viewports of model space side by side, or the paper of
// a layout with its viewports on it. The drawing keeps them and knows in which the user works.
class SurfaceViews {
 public:
  explicit SurfaceViews(const Document& document) : document_(document) {}

  // Where the surface lies in its window.
  const KxGsPixelRect& place() const { return place_; }
  void setPlace(const KxGsPixelRect& place);
  // The same for a window of another size, in which the drawing keeps its scale. A view may have seen to that
  // itself.
  void resize(const KxGsPixelRect& before, const KxGsPixelRect& now, const KxGsView* done);

  // Shows what the drawing keeps. A viewport that stays keeps its number and its earlier views.
  void rebuild();
  // The same for a viewport of a layout alone, when somebody else has changed it.
  void follow(KxDbObjectId viewport);

  // The one in which the user works, of whatever is shown now.
  GsView& current();
  GsView& ofModel();  // the current one of model space
  GsView& ofPaper();
  // Those that are shown now.
  std::vector<GsView*> shown();

  // What the drawing keeps of the current one.
  KxDbObjectId currentId() const;
  // What CVPORT counts: 1 for the paper of a layout, from 2 on for viewports.
  int currentNumber() const;
  bool isOnPaper() const { return currentNumber() == kPaper; }
  // 0 when the viewport isn't shown.
  int numberOf(KxDbObjectId viewport) const;
  // Answers false when no such viewport is shown.
  bool activate(int number);
  void activateAt(const POINT& pixel);
  // In a layout: from the paper into the viewport that the user has made since he last worked in one,
  // or into that, and back. Answers false when
  // there is none.
  bool enterViewport();
  bool leaveViewport() { return activate(kPaper); }

 private:
  static constexpr int kPaper = 1, kFirst = 2;

  struct Viewport {
    KxDbObjectId id;
    int number = 0;
    GsView view;
  };

  KxDbDatabase& drawing() const;
  Viewport& currentOfModel() const;
  std::unique_ptr<Viewport> take(KxDbObjectId id);
  void numberViewports();
  void placeOnScreen(Viewport& viewport) const;
  KxDbObjectId activeOfLayout() const;
  KxDbObjectId idInLayout(int number) const;
  // Places it where the paper shows it now.
  GsView& inLayout(KxDbObjectId viewport);

  const Document& document_;
  KxGsPixelRect place_;
  std::vector<std::unique_ptr<Viewport>> model_;  // never empty once the drawing was shown
  std::map<KxDbObjectId, GsView> layout_;
  KxDbObjectId lastInLayout_;
  KxDbHandle newSince_ = 0;  // viewports from here on came after the user worked in that one
};
