#pragma once

#include "win/types.h"

// Takes text apart by writing systems. All three answer 0, or the number of an error.

struct SCRIPT_PROPERTIES {
  bool fNeedsWordBreaking;  // written without blanks between words
};

// Characters of one script, from a position to that of the next item.
struct SCRIPT_ANALYSIS {
  int eScript;  // an index into the properties
};
struct SCRIPT_ITEM {
  int iCharPos;
  SCRIPT_ANALYSIS a;
};

struct SCRIPT_LOGATTR {
  bool fSoftBreak;  // a word begins here; only told for scripts that need word breaking
  bool fCharStop;   // the caret may stand here
};

int ScriptGetProperties(const SCRIPT_PROPERTIES** properties, int* count);
// One more item than counted marks the end of the text.
int ScriptItemize(const WCHAR* text, int length, int maxItems, SCRIPT_ITEM* items, int* itemCount);
// Fills an attribute for each character of one item.
int ScriptBreak(const WCHAR* text, int length, const SCRIPT_ANALYSIS* analysis, SCRIPT_LOGATTR* attributes);
