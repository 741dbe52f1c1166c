/*
 * Gives a class its IDispatch side from a table of members. A caller turns a name into an id with
 * GetIDsOfNames and passes that to Invoke, which finds the entry, unpacks the arguments, runs the
 * function and packs its answer. The object class must derive from ProgramObject of itself and
 * offer a static members().
 */
#pragma once

#include <memory>
#include <optional>
#include <variant>

#include "platform/machine/user_settings.h"
#include "platform/ole/counted.h"
#include "strings/characters.h"

// What a member of such an object is given and gives back.
using ProgramValue = std::variant<std::monostate, bool, int, double, std::wstring, IDispatch*>;
using ProgramArguments = std::vector<ProgramValue>;

ProgramArguments argumentsOf(const DISPPARAMS* given);
void putResult(const ProgramValue& value, VARIANT* result);

// Only an int counts: a double, a text or a missing argument gives the fallback.
inline int asInteger(const ProgramArguments& arguments, std::size_t index, int otherwise) {
  const int* number = index < arguments.size() ? std::get_if<int>(&arguments[index]) : nullptr;
  return number ? *number : otherwise;
}

// None is for what can't be done.
using ProgramAnswer = std::optional<ProgramValue>;

template <typename Object>
struct ProgramMember {
  DISPID id;
  const wchar_t* name;
  int kind;
  ProgramAnswer (*run)(Object& object, const ProgramArguments& arguments);
};

// An object of a spreadsheet program, whose class lists its members.
template <typename Object>
class ProgramObject : public Counted<IDispatch> {
 public:
  HRESULT QueryInterface(const IID& id, void** object) override {
    return IsEqualGUID(id, IID_IUnknown) || IsEqualGUID(id, IID_IDispatch)
               ? giveInterface<IDispatch>(*this, object)
               : E_NOINTERFACE;
  }
  HRESULT GetTypeInfo(UINT, DWORD, ITypeInfo**) override { return E_FAIL; }
  HRESULT GetIDsOfNames(LPCWSTR name, DWORD, DISPID* id) override {
    if (fails()) return E_FAIL;
    for (const ProgramMember<Object>& member : Object::members())
      if (text::equalNoCase(member.name, name)) {
        *id = member.id;
        return S_OK;
      }
    return DISP_E_UNKNOWNNAME;
  }
  HRESULT Invoke(DISPID id, DWORD, WORD kind, const DISPPARAMS* arguments, VARIANT* result) override {
    if (fails()) return E_FAIL;
    for (const ProgramMember<Object>& member : Object::members()) {
      // One id may stand in the table twice, for reading and for writing, so the kind has to match
      // too.
      if (member.id != id || member.kind != kind) continue;
      const ProgramAnswer answer = member.run(static_cast<Object&>(*this), argumentsOf(arguments));
      if (!answer) return E_FAIL;
      putResult(*answer, result);
      return S_OK;
    }
    return DISP_E_MEMBERNOTFOUND;
  }

 private:
  static bool fails() {
    // Both name lookups and invocations count. With failAt at 3 the third call from now fails;
    // after that the counter is negative and later calls go through. At 0 it starts below zero at
    // once, so none fails.
    SpreadsheetPrograms& programs = Machine::current().settings.spreadsheets;
    ++programs.calls;
    return --programs.failAt == 0;
  }
};
