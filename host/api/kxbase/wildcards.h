#pragma once

// Whether a name matches one of several patterns with commas, and as many blanks, between them. "*" stands
// for any characters, "?" for one, "#" for a digit, "@" for a letter, "." for neither of them and "[ab-c]"
// for one of these; "~" excludes what follows, and "`" takes it literally. Both answer 5100 when it does.
int kxutWcMatch(const wchar_t* name, const wchar_t* pattern);
int kxutWcMatchEx(const wchar_t* name, const wchar_t* pattern, bool ignoreCase);
