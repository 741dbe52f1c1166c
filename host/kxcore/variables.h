#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "host/kxdb/settings.h"
#include "strings/characters.h"

struct VariableRow;

// The host's system variables. The tables of host/kxcore/variable_tables say all of most; some are what other
// parts of the host tell of themselves.
class Variables : public Settings {
 public:
  Variables();

  std::optional<Value> get(std::wstring_view name) const;
  std::optional<Value> get(std::wstring_view name, const KxDbDatabase* drawing) const override;
  short integer(std::wstring_view name) const;
  bool isBesideChanges(std::wstring_view name) const override;
  // The values of all such variables.
  std::vector<Value> besideChanges(const KxDbDatabase& drawing) const;
  // Of all that there are, in alphabetical order.
  std::vector<std::wstring> names() const;
  // None when no table names the variable.
  const VariableRow* row(std::wstring_view name) const;

  // Refuses an unknown name, and a value of another type or out of the variable's range. The editor's
  // reactors hear of either result.
  bool set(std::wstring_view name, const Value& value);
  bool set(std::wstring_view name, const Value& value, KxDbDatabase* drawing) override;
  std::vector<KxDbObjectId> namedObjects(const KxDbDatabase& drawing) const override;

  std::set<std::wstring, text::LessNoCase> unreadable;  // for commands
  std::wstring last;                                    // that the user changed or looked at
  bool isLastTyped = false;                             // as a command

 private:
  Value kept(const VariableRow& row, const KxDbDatabase* drawing) const;
  bool keep(const VariableRow& row, const Value& value, KxDbDatabase* drawing);

  std::map<std::wstring, const VariableRow*, text::LessNoCase> rows_;
  std::map<const VariableRow*, Value> session_;
};
