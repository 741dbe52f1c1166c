#pragma once

#include "kxcore/attribute_edit.h"
#include "kxdb/block_reference.h"

class Commands;

void addAttributeCommands(Commands& commands);

// Gives a new reference a text for each definition in its block, and asks for what it says.
void askAttributes(KxDbBlockReference& reference);
// Nobody is asked, as where the reference takes the place of what went into its block.
void giveDefaultAttributes(KxDbBlockReference& reference);

// Asks what the texts of a reference that stands already say.
void askAttributesAnew(const KxDbBlockReference& reference);
class AttributeQuestions : public CVrEditAttribute {
 public:
  void edit(const KxDbObjectId& reference) override;
};
