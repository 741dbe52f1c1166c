#pragma once

#include "kxcore/attribute_edit.h"
#include "kxdb/block_reference.h"

class Commands;

void addAttributeCommands(Commands& commands);

// Asks what the texts of a reference that stands already say.
void askAttributesAnew(const KxDbBlockReference& reference);
class AttributeQuestions : public CVrEditAttribute {
 public:
  void edit(const KxDbObjectId& reference) override;
};
