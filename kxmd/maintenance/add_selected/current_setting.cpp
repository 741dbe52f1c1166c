/*
 * Carries out the reads and writes of VariableSetting and ColorSetting through the host. Values
 * pass through a result buffer, where the overloads of take, typeOf and put pick the field and the
 * type code that belong to the C++ type.
 */
#include "maintenance/add_selected/current_setting.h"

#include "access/owned.h"
#include "kxbase/status.h"

namespace {

void take(const KxResBuf& from, int& value) { value = from.integer; }
void take(const KxResBuf& from, double& value) { value = from.real; }
void take(const KxResBuf& from, KxString& value) { value = from.text; }

constexpr int typeOf(int) { return RTSHORT; }
constexpr int typeOf(double) { return RTREAL; }
int typeOf(const KxString&) { return RTSTR; }

void put(KxResBuf& to, int value) { to.integer = value; }
void put(KxResBuf& to, double value) { to.real = value; }
// The buffer gets a string of its own, since the list that holds it is freed apart from the
// setting's value.
void put(KxResBuf& to, const KxString& value) { to.text = kxutNewString(value); }

}  // namespace

template <typename Value>
std::optional<Value> VariableSetting<Value>::read(KxDbDatabase& database) const {
  const ResultBuffers buffer(kxutNewRb(0));
  Value value{};
  // Another type than expected counts as unreadable: a real variable asked for as an int gives
  // none, and CurrentSetting then never changes it.
  if (kxedGetVarEx(&database, name_, buffer.get()) != RTNORM || buffer->type != typeOf(value))
    return std::nullopt;
  take(*buffer, value);
  return value;
}

template <typename Value>
void VariableSetting<Value>::write(KxDbDatabase& database, const Value& value) const {
  const ResultBuffers buffer(kxutNewRb(typeOf(value)));
  put(*buffer, value);
  kxedSetVarEx(&database, name_, buffer.get(), nullptr, false);
}

// The bodies above are visible only here, so each type in use must be named. A new one also needs
// its take, typeOf and put.
template class VariableSetting<int>;
template class VariableSetting<double>;
template class VariableSetting<KxString>;

// The host's colour functions take no drawing, so the database isn't used.
std::optional<KxCmColor> ColorSetting::read(KxDbDatabase&) const {
  KxCmColor color;
  return kxedGetVarCmColor(name_, color) == RTNORM ? std::optional(color) : std::nullopt;
}

void ColorSetting::write(KxDbDatabase&, const KxCmColor& value) const { kxedSetVarCmColor(name_, value); }
