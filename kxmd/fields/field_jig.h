#pragma once

#include <memory>

#include "fields/field_node.h"
#include "kxcore/jig.h"
#include "kxdb/mtext.h"

// Asks for the place of a new text that shows a field.
class CVrCmdField : public KxEdJig {
 public:
  explicit CVrCmdField(FieldNode& field) : field_(field) {}

  // Answers the text's id; a null one when the user cancels, and then nothing of it is left.
  KxDbObjectId run();

 protected:
  DragStatus sampler() override;
  bool update() override;
  KxDbEntity* entity() const override { return text_.get(); }

 private:
  void makeText();
  // Both answer false when the user cancels.
  bool promptHeight();
  bool promptJustification();

  FieldNode& field_;
  std::unique_ptr<KxDbMText> text_;
  KxGePoint3d location_;
};
