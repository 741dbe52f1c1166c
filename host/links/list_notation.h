#pragma once

#include "host/links/linked_files.h"

class KxDbDataLink;

// The numbers of a list, which a link has read with one sign before decimals, and which may mean others now.

// What the list had, by its present places, as the program writes it that has saved the list anew. That is no
// change: its numbers are the same.
SheetTexts asWrittenNow(SheetTexts texts, const SheetTexts& now, const ListNumbers& writing,
                        const KxDbDataLink& link);

// Numbers that were there before and would count differently, by their places. The texts are those of before,
// by their present places.
struct CountedAnew {
  std::wstring text;
  double before, now;
};
using AllCountedAnew = std::map<std::pair<int, int>, CountedAnew>;
AllCountedAnew countedAnew(const SheetTexts& before, const LinkedSheet& now, const KxDbDataLink& link);

// A sentence on them, of which there is one at least.
std::wstring toldOf(const AllCountedAnew& numbers, const ListNumbers& writing);
