#pragma once

#include "kxdb/block_reference.h"

class Commands;

void addAttributeCommands(Commands& commands);

// Gives a new reference a text for each definition in its block, and asks for what it says.
void askAttributes(KxDbBlockReference& reference);
