#pragma once

class CVrSpellChecker;
class InplaceErrorWords;
class InplaceSession;

// Null where the host has none.
CVrSpellChecker* spellChecker();
// Null outside an edit too.
InplaceErrorWords* errorWordsOf(const InplaceSession* session);

void checkSpellingAroundCaret(InplaceSession& session);
void checkAllSpelling(InplaceSession& session);
