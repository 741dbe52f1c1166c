#pragma once

class CVrSpellChecker;
class InplaceErrorWords;
class InplaceSession;

constexpr unsigned kFirstSuggestion = 62000, kLastSuggestion = 62016;  // commands that take one

// Null where the host has none.
CVrSpellChecker* spellChecker();
// Null outside an edit too.
InplaceErrorWords* errorWordsOf(const InplaceSession* session);

void checkSpellingAroundCaret(InplaceSession& session);
void checkAllSpelling(InplaceSession& session);
