/*
 * Keeps the current settings of a drawing, changes them for a while and puts them back.
 * CurrentSetting holds the value from before and the rules for changing it, while the derived
 * classes only say how to read and write. Settings enter themselves in a KeptSettings list, so
 * that their owner can save or restore them all in one loop. The order is save, then set, then
 * restore: without a saved value, set and restore do nothing.
 */
#pragma once

#include <optional>
#include <vector>

#include "kxbase/error.h"
#include "kxcore/color_variables.h"
#include "kxcore/variables.h"
#include "kxdb/database.h"

// Errors of the host end what one setting does, and nothing else.
template <typename Function>
void withoutErrors(Function function) {
  // Only KxError is swallowed; other exceptions pass on to the caller.
  try {
    function();
  } catch (const KxError&) {
  }
}

// Free of the value type, so that settings of different types fit into one list.
class KeptSetting {
 public:
  virtual ~KeptSetting() = default;
  virtual void save(KxDbDatabase& database) = 0;
  virtual void restore(KxDbDatabase& database) const = 0;
};
using KeptSettings = std::vector<KeptSetting*>;

// A current setting that gets another value for a while. One that couldn't be read stays as it is.
template <typename Value>
class CurrentSetting : public KeptSetting {
 public:
  // The list holds a plain pointer and owns nothing, so the setting must stay at its address for
  // as long as the list is used.
  explicit CurrentSetting(KeptSettings& all) { all.push_back(this); }

  void save(KxDbDatabase& database) override {
    // Cleared first, so that a read that throws leaves no value from an earlier save.
    before_.reset();
    withoutErrors([&] { before_ = read(database); });
  }
  void set(KxDbDatabase& database, const Value& value) const {
    withoutErrors([&] {
      // Reads again, because a command may have changed the setting since. With 2 wanted, a
      // current 5 is overwritten and a current 2 isn't written at all. A value that can't be read
      // now counts as different.
      if (before_ && read(database) != value) write(database, value);
    });
  }
  void restore(KxDbDatabase& database) const override {
    // The saved value stays, so restoring again is possible.
    if (before_) set(database, *before_);
  }
  const std::optional<Value>& before() const { return before_; }

 protected:
  virtual std::optional<Value> read(KxDbDatabase& database) const = 0;
  virtual void write(KxDbDatabase& database, const Value& value) const = 0;

 private:
  std::optional<Value> before_;
};

// Reaches a setting through a getter and a setter of the database. Parameter is for setters that
// take their argument in another way than by const reference, such as by value.
template <typename Value, typename Parameter = const Value&>
class DrawingSetting : public CurrentSetting<Value> {
 public:
  using Getter = Value (KxDbDatabase::*)() const;
  using Setter = Kstx::ErrorStatus (KxDbDatabase::*)(Parameter);
  DrawingSetting(KeptSettings& all, Getter getter, Setter setter)
      : CurrentSetting<Value>(all), getter_(getter), setter_(setter) {}

 protected:
  // A getter has no way to report failure, so there is a value unless it throws.
  std::optional<Value> read(KxDbDatabase& database) const override { return (database.*getter_)(); }
  void write(KxDbDatabase& database, const Value& value) const override { (database.*setter_)(value); }

 private:
  const Getter getter_;
  const Setter setter_;
};

// A system variable with a value of type int, double or KxString.
template <typename Value>
class VariableSetting : public CurrentSetting<Value> {
 public:
  VariableSetting(KeptSettings& all, const wchar_t* name) : CurrentSetting<Value>(all), name_(name) {}

 protected:
  std::optional<Value> read(KxDbDatabase& database) const override;
  void write(KxDbDatabase& database, const Value& value) const override;

 private:
  // Only the pointer is kept, so the name must live as long as the setting; a literal does.
  const wchar_t* name_;
};

class ColorSetting : public CurrentSetting<KxCmColor> {
 public:
  ColorSetting(KeptSettings& all, const wchar_t* name) : CurrentSetting(all), name_(name) {}

 protected:
  std::optional<KxCmColor> read(KxDbDatabase& database) const override;
  void write(KxDbDatabase& database, const KxCmColor& value) const override;

 private:
  const wchar_t* name_;
};
