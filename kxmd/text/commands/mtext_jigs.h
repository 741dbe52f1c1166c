#pragma once

#include "kxcore/jig.h"
#include "text/commands/mtext_previews.h"

struct CMtextCmd;

// Asks for the first corner of a new multiline text, with a sample at the cursor.
class CMtextJig : public KxEdJig {
 public:
  // Without a prompt it has its own. The point is in world coordinates.
  bool dragCorner(const wchar_t* prompt, const KxGeVector3d& normal, KxGePoint3d& point);

 protected:
  DragStatus sampler() override;
  bool update() override;
  KxDbEntity* entity() const override { return &entity_; }

 private:
  KxGePoint3d point_;
  mutable CMtextJigEntity entity_;
};

// Asks for the opposite corner, and runs the options of that prompt.
class CMtextFrameJig : public KxEdJig {
 public:
  explicit CMtextFrameJig(CMtextCmd& record);

  bool dragFrame();

 protected:
  DragStatus sampler() override;
  bool update() override;
  KxDbEntity* entity() const override { return &entity_; }

 private:
  // Answers false when the user cancels. `goesOn` tells whether the corner is still wanted.
  bool handleKeyword(int keyword, bool& goesOn);
  bool promptHeight();
  bool promptRotation();
  bool promptStyle();
  bool promptWidth();
  void showStyle();

  CMtextCmd& record_;
  const KxGePoint3d basePoint_;
  KxGePoint3d corner_;
  mutable CMtextFrameEntity entity_;
};
