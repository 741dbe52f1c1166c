#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "kxbase/geometry.h"
#include "strings/characters.h"

class KxDbDatabase;

// The host's system variables.
class Variables {
 public:
  using Value = std::variant<short, double, std::wstring, KxGePoint3d>;

  Variables();

  std::optional<Value> get(std::wstring_view name) const;
  // As a drawing has it.
  std::optional<Value> get(std::wstring_view name, const KxDbDatabase* drawing) const;
  short integer(std::wstring_view name) const;
  // Of all that there are, in alphabetical order.
  std::vector<std::wstring> names() const;

  // Refuses an unknown name and a value of another type. The editor's reactors hear of either result.
  bool set(std::wstring_view name, const Value& value);

  std::set<std::wstring, text::LessNoCase> unreadable;  // for commands

 private:
  std::map<std::wstring, Value, text::LessNoCase> values_;
};
