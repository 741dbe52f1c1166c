#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// The system variables, for the drawings that follow them. The host keeps them, and fills this in.
class Settings {
 public:
  using Value = std::variant<short, int, double, std::wstring, KxGePoint3d>;

  virtual ~Settings();

  // As a drawing has it, or the session without one. None for an unknown name.
  virtual std::optional<Value> get(std::wstring_view name, const KxDbDatabase* drawing) const = 0;
  // Whether it is none of a drawing's changes, so that undoing passes it by.
  virtual bool isBesideChanges(std::wstring_view name) const = 0;
  // Refuses an unknown name, and a value that doesn't fit.
  virtual bool set(std::wstring_view name, const Value& value, KxDbDatabase* drawing) = 0;
  // What those variables name that a drawing keeps as texts.
  virtual std::vector<KxDbObjectId> namedObjects(const KxDbDatabase& drawing) const = 0;
};

Settings& settings();

// Of an integer that there is.
short integerSetting(std::wstring_view name, const KxDbDatabase* drawing);
// As the working drawing has it.
short integerSetting(std::wstring_view name);
