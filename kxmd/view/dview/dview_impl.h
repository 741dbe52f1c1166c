#pragma once

#include <array>
#include <optional>

#include "access/owned.h"
#include "access/variables.h"
#include "view/dview/kept_viewport.h"
#include "view/dview/view_undo.h"
#include "view/hidden_entities.h"

class CVrMessageFilter;

// A run of DVIEW: what it has changed for itself, and how to take that back. Unless the run was finished, its
// end also gives back the view of its start.
class CDViewImpl {
 public:
  CDViewImpl() = default;
  ~CDViewImpl();
  CDViewImpl(const CDViewImpl&) = delete;
  CDViewImpl& operator=(const CDViewImpl&) = delete;

  // The user's coordinate system is that of the world from here to the end.
  void enterDview();
  // The drawing keeps the view as it is now.
  void finish();

  void pushView(const KxGsView& view, ViewUndoKind kind = ViewUndoKind::Camera);
  // Back to the view before the last change; the one of the start stays.
  void popView();
  // Without the hidden lines.
  void hide();

  SelectionSet previewSet;
  HiddenEntities others;
  KxDbObjectId dviewBlockReferenceId;  // shown in the place of an empty preview set

 private:
  struct Look {
    int renderMode;
    KxDbObjectId visualStyle;
  };
  struct QuietInput {
    TemporaryVariable dynamicInput{L"DYNMODE", 0};
    TemporaryVariable objectSnap{L"OSMODE", 0};
    TemporaryVariable automaticSnap{L"AUTOSNAP", 0};
    TemporaryVariable grid{L"GRIDMODE", 0};
  };

  void leaveDview();
  void cancel();
  void takeHideBack();
  void removeFilter();

  // What the drawing keeps of its extents, in both spaces. A command that runs inside finds only what is
  // shown.
  using KeptExtents = std::array<KxGePoint3d, 4>;
  static KeptExtents keptExtents();
  const KeptExtents extentsBefore_ = keptExtents();

  bool started_ = false;
  bool finished_ = false;
  bool ucsSwitched_ = false;
  CVrMessageFilter* filter_ = nullptr;  // the view's
  std::optional<QuietInput> quiet_;
  std::optional<KeptViewport> startViewport_;
  ViewUndoStack undoStack_;
  std::optional<Look> beforeHide_;
};
