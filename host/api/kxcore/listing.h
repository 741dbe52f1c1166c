#pragma once

// Long lists on the command line.

// Whether the user has had enough.
bool kxedListCancelled();
// Whether the host stops after each page.
void kxedSetPrintfPageMode(bool on);
