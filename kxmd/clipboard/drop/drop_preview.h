#pragma once

#include <memory>
#include <vector>

#include "access/modeless_operation.h"
#include "access/runtime_class.h"
#include "kxbase/interrupt.h"
#include "kxcore/drawing_view.h"
#include "kxdb/database.h"
#include "kxgi/drawable.h"

extern RuntimeClass databasePreviewClass;

// Ends the drawing of a preview once the user has gone on: when the mouse moves or one of its buttons
// changes.
class CPreviewInterrupt : public KxInterrupt {
 public:
  int check() override;

 private:
  struct Mouse {
    POINT at{};
    std::int16_t left = 0, right = 0;
  };
  static Mouse mouse();

  const Mouse before_ = mouse();
};

// A dragged drawing under the cursor.
class CGrDatabasePreview : public KxGiDrawable {
 public:
  static KxRxObject* pseudoConstructor();
  KxRxClass* isA() const override;

  // The base point is what the cursor leads, in the user's coordinates as all of the drawing.
  void setDatabase(std::unique_ptr<KxDbDatabase> drawing, const KxGePoint3d& basePoint);
  void moveTo(const KxGePoint3d& cursor) { cursor_ = cursor; }

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;

 private:
  std::unique_ptr<KxDbDatabase> drawing_;
  KxGePoint3d basePoint_;
  KxGePoint3d cursor_;
};

// The user drags objects of the drawing itself: from then on until they have their place it is one undo step.
class OwnObjectsDrag {
 public:
  OwnObjectsDrag();
  ~OwnObjectsDrag();
  OwnObjectsDrag(const OwnObjectsDrag&) = delete;
  OwnObjectsDrag& operator=(const OwnObjectsDrag&) = delete;

  void finish() { isFinished_ = true; }

 private:
  const ModelessOperation step_{L"DROPGEOM"};
  bool isWatched_ = false;  // by what follows the objects by constraints
  bool isFinished_ = false;
};

// The preview in a view, for as long as this lives.
class ShownPreview {
 public:
  ShownPreview(std::unique_ptr<KxDbDatabase> drawing, const KxGePoint3d& basePoint, bool isOwn);
  ~ShownPreview();
  ShownPreview(const ShownPreview&) = delete;
  ShownPreview& operator=(const ShownPreview&) = delete;

  void update(HWND window, const POINT& pixel);
  std::unique_ptr<OwnObjectsDrag> takeOwnDrag() { return std::move(own_); }

 private:
  CGrDatabasePreview* const preview_;
  std::unique_ptr<OwnObjectsDrag> own_;  // none for another drawing's objects
  HWND window_ = nullptr;                // in which it is shown
  POINT pixel_{-1, -1};
};

// Where the user drops something, in his coordinates.
KxGePoint3d pixelToUcs(HWND window, const POINT& pixel);
