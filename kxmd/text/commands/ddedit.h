#pragma once

// Edits one text after the other.
void cmdDdedit();
// Edits a single one.
void cmdTextedit();
