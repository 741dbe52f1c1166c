#pragma once

#include <map>
#include <string>

#include "kxdb/object_id.h"
#include "strings/characters.h"

// The objects of a table or a dictionary by their names, in any case. Two names may differ in nothing but how
// their accents are written: each is found by its own spelling then, and one alone by either.
class NameIndex {
 public:
  // Once, however often it is added.
  void add(std::wstring_view name, KxDbObjectId id);
  void remove(std::wstring_view name, KxDbObjectId id);
  // The first live one that was added; null when there is none.
  KxDbObjectId find(std::wstring_view name) const;
  KxDbObjectId findSpelt(std::wstring_view name) const;

 private:
  struct Entry {
    std::wstring name;
    KxDbObjectId id;
  };
  std::multimap<std::wstring, Entry, text::LessNoCase> entries_;  // by names with accents in their letters
};
