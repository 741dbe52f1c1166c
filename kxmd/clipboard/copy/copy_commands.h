#pragma once

void cmdCopyclip();
void cmdCutclip();
void cmdCopybase();
void cmdCopylink();
// Brings back what the last command that erased something has erased.
void cmdOops();
