#pragma once

#include "kxbase/string.h"

class KxDbAttributeDefinition;
class KxDbBlockReference;

// Gives a reference in a drawing the text that a definition in its block stands for. With the value that the
// definition proposes, the text has its fields too.
void kxdbAddAttribute(KxDbBlockReference& reference, const KxDbAttributeDefinition& definition,
                      const KxString& value);
