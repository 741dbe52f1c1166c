#pragma once

#include <map>
#include <string>

#include "kxdb/object_id.h"
#include "strings/characters.h"

// The objects of a table or a dictionary by their names, in any case.
class NameIndex {
 public:
  // Once, however often it is added.
  void add(std::wstring_view name, KxDbObjectId id);
  void remove(std::wstring_view name, KxDbObjectId id);
  // The first live one that was added; null when there is none.
  KxDbObjectId find(std::wstring_view name) const;

 private:
  std::multimap<std::wstring, KxDbObjectId, text::LessNoCase> ids_;
};
