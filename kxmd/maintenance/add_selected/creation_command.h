#pragma once

#include "access/owned.h"
#include "kxbase/string.h"

class KxDbEntity;

// The command that draws objects of the same class; empty when there is none.
KxString creationCommandForEntity(const KxDbEntity& entity);

// With the answers that the object gives to the command's first prompts.
ResultBuffers creationCommandLine(const KxDbEntity& entity);
// Whether the command asks better in its dialog.
bool wantsCreationDialog(const KxDbEntity& entity);
