#pragma once

#include "kxcore/jig.h"
#include "kxdb/block_reference.h"

// Drags what is pasted to its place.

// A block, also a table, whose scale, rotation and base point the user can change on the way.
class CPasteBlockInsertPointJig : public KxEdJig {
 public:
  explicit CPasteBlockInsertPointJig(KxDbBlockReference& reference)
      : reference_(reference), insertionPoint_(reference.position()) {}

  // False when the user gives up.
  bool run();

 protected:
  DragStatus sampler() override;
  bool update() override;
  KxDbEntity* entity() const override { return &reference_; }

 private:
  bool onScaleKeyword(int status);
  bool onRotateKeyword(int status);
  bool pickBasePoint();
  void updateBaseOffset();

  KxDbBlockReference& reference_;
  bool isPickingBase_ = false;
  KxGePoint3d insertionPoint_;
  KxGePoint3d picked_;
  KxGeVector3d base_;    // from the reference to its base point, in the block's own coordinates
  KxGeVector3d offset_;  // from the base point to the reference
};

// A text or an object of another program.
class CPasteInsertPointJig : public KxEdJig {
 public:
  explicit CPasteInsertPointJig(KxDbEntity& entity) : entity_(entity) {}

 protected:
  DragStatus sampler() override;
  bool update() override;
  KxDbEntity* entity() const override { return &entity_; }

 private:
  KxDbEntity& entity_;
  KxGePoint3d point_;
};
