/*
 * Offers a project's macro code through COM interfaces: from the project to its modules, their
 * procedures and the objects that add code. The wrappers share one MacroCode by shared pointers,
 * so a change made through one is seen through the others, and changes to the code are reported
 * with noteChange. Nothing is run here. Requests to run or show something are logged, printed or
 * answered from the machine's call log. The editor objects at the end hold no project.
 */
#include "host/vba/code_objects.h"

#include "host/kxcore/complain.h"
#include "kxcore/print.h"
#include "platform/machine/call_log.h"
#include "platform/ole/counted.h"
#include "strings/characters.h"

// A destructor needs a body even in an interface, as those of derived classes call it.
IVbaUnknown::~IVbaUnknown() = default;

namespace {

using CodePtr = std::shared_ptr<MacroCode>;
using ModulePtr = std::shared_ptr<MacroModule>;
using ProcedurePtr = std::shared_ptr<MacroProcedure>;

// The string is a new one that the caller has to free with SysFreeString.
HRESULT give(const std::wstring& text, BSTR* result) {
  *result = SysAllocString(text.c_str());
  return S_OK;
}

template <typename Value, typename Number>
HRESULT giveNumber(Number number, Value* result) {
  *result = static_cast<Value>(number);
  return S_OK;
}

// Finds an item by its number from 1 or by its name without regard to case. With 3 items, 1 gives
// the first, and 0 and 4 give none. Variants of other types, even other integers, find nothing.
template <typename Item>
std::shared_ptr<Item> findItem(const std::vector<std::shared_ptr<Item>>& items, const VARIANT& which) {
  if (which.vt == VT_I4)
    return which.lVal > 0 && which.lVal <= static_cast<LONG>(items.size())
               ? items[static_cast<std::size_t>(which.lVal - 1)]
               : nullptr;
  for (const auto& item : items)
    if (which.vt == VT_BSTR && which.bstrVal && text::equalNoCase(item->name, which.bstrVal)) return item;
  return nullptr;
}

// Holds its module and procedure too, so it stays usable after the procedure was taken out of the
// module.
class Procedure : public Counted<IVbaProcedure> {
 public:
  Procedure(CodePtr code, ModulePtr module, ProcedurePtr procedure)
      : code_(std::move(code)), module_(std::move(module)), procedure_(std::move(procedure)) {}

  HRESULT name(BSTR* name) override { return give(procedure_->name, name); }
  HRESULT description(BSTR* description) override { return give(procedure_->description, description); }
  HRESULT setDescription(BSTR description) override {
    // A null BSTR counts as an empty string in COM.
    procedure_->description = description ? description : L"";
    code_->noteChange();
    return S_OK;
  }
  HRESULT value(LONG* value) override { return giveNumber(0, value); }
  HRESULT flag(std::int16_t* flag) override { return giveNumber(VARIANT_FALSE, flag); }
  HRESULT kind(LONG* kind) override { return giveNumber(4, kind); }
  // Shows the code in place of running it and leaves an empty result, so the caller sees success
  // without a value.
  HRESULT run(LONG, VARIANT* result) override {
    *result = {};
    return show();
  }
  HRESULT show() override {
    showCode(module_->name + L"." + procedure_->name);
    return S_OK;
  }
  HRESULT remove() override {
    // A negative answer fails the call before anything has changed.
    if (Machine::current().calls.answer(L"IVbaProcedure.remove", S_OK) < 0) return E_FAIL;
    // Compares pointers, not names, so a namesake stays. Removing the same procedure twice fails
    // the second time and reports no change.
    if (std::erase(module_->procedures, procedure_) == 0) return E_FAIL;
    code_->noteChange();
    return S_OK;
  }

 private:
  CodePtr code_;
  ModulePtr module_;
  ProcedurePtr procedure_;
};

class Procedures : public Counted<IVbaProcedures> {
 public:
  Procedures(CodePtr code, ModulePtr module) : code_(std::move(code)), module_(std::move(module)) {}

  HRESULT count(LONG* count) override { return giveNumber(module_->procedures.size(), count); }
  HRESULT item(const VARIANT& which, IVbaProcedure** procedure) override {
    // Looked up anew on each call, so numbers shift once a procedure is removed.
    const ProcedurePtr found = findItem(module_->procedures, which);
    *procedure = found ? new Procedure(code_, module_, found) : nullptr;
    return found ? S_OK : E_FAIL;
  }

 private:
  CodePtr code_;
  ModulePtr module_;
};

// Adds source to a module. Earlier procedures stay, so adding the same source twice gives
// namesakes and a broken module.
class CodeModule : public Counted<IVbaCodeModule> {
 public:
  CodeModule(CodePtr code, ModulePtr module) : code_(std::move(code)), module_(std::move(module)) {}

  HRESULT addCode(BSTR source) override {
    module_->append(source ? source : L"");
    code_->noteChange();
    return S_OK;
  }

 private:
  CodePtr code_;
  ModulePtr module_;
};

// A step between module and code module that the interfaces ask for; it passes on the same two
// pointers.
class CodeHolder : public Counted<IVbaCodeHolder> {
 public:
  CodeHolder(CodePtr code, ModulePtr module) : code_(std::move(code)), module_(std::move(module)) {}

  HRESULT codeModule(IVbaCodeModule** module) override {
    *module = new CodeModule(code_, module_);
    return S_OK;
  }

 private:
  CodePtr code_;
  ModulePtr module_;
};

class Module : public Counted<IVbaModule> {
 public:
  Module(CodePtr code, ModulePtr module) : code_(std::move(code)), module_(std::move(module)) {}

  HRESULT kind(LONG* kind) override { return giveNumber(0, kind); }
  HRESULT name(BSTR* name) override { return give(module_->name, name); }
  HRESULT procedures(IVbaProcedures** procedures) override {
    *procedures = new Procedures(code_, module_);
    return S_OK;
  }
  HRESULT codeHolder(IVbaCodeHolder** holder) override {
    *holder = new CodeHolder(code_, module_);
    return S_OK;
  }
  HRESULT showProcedure(BSTR name) override {
    // Finds the name in any case, but the place is then shown as the caller wrote it.
    if (!name || !module_->find(name)) return E_FAIL;
    showCode(module_->name + L"." + name);
    return S_OK;
  }

 private:
  CodePtr code_;
  ModulePtr module_;
};

class Modules : public Counted<IVbaModules> {
 public:
  explicit Modules(CodePtr code) : code_(std::move(code)) {}

  HRESULT count(LONG* count) override { return giveNumber(code_->modules.size(), count); }
  HRESULT item(const VARIANT& which, IVbaModule** module) override {
    const ModulePtr found = findItem(code_->modules, which);
    *module = found ? new Module(code_, found) : nullptr;
    return found ? S_OK : E_FAIL;
  }
  HRESULT add(LPCWSTR name, IVbaModule** module) override {
    *module = nullptr;
    // A name that is taken, in whatever case, fails and leaves the caller a null module.
    if (code_->find(name)) return E_FAIL;
    const ModulePtr added = std::make_shared<MacroModule>();
    added->name = name;
    // Added before the change is reported, so that whoever is told finds the module in the code.
    code_->modules.push_back(added);
    code_->noteChange();
    *module = new Module(code_, added);
    return S_OK;
  }

 private:
  CodePtr code_;
};

class Project : public Counted<IVbaProject> {
 public:
  explicit Project(CodePtr code) : code_(std::move(code)) {}

  HRESULT mode(LONG* mode) override {
    return giveNumber(Machine::current().calls.answer(L"IVbaProject.mode", 0), mode);
  }
  HRESULT modules(IVbaModules** modules) override {
    *modules = new Modules(code_);
    return S_OK;
  }
  // The statement is logged first, so it is on record even when the answer makes the call fail.
  // Otherwise the user is told that it wasn't run, and the caller still gets S_OK.
  HRESULT executeStatement(LPCWSTR statement) override {
    CallLog& calls = Machine::current().calls;
    calls.add(L"executeStatement", L"%s", statement);
    if (calls.answer(L"executeStatement", S_OK) < 0) return E_FAIL;
    kxutComplain(L"\"%s\" wasn't run: nothing here runs Visual Basic.\n", statement);
    return S_OK;
  }

 private:
  CodePtr code_;
};

// Keeps the text from setText until execute logs it. Executing again logs the same text, and
// without setText an empty one.
class EditorControl : public Counted<IVbaControl> {
 public:
  HRESULT setText(LPCWSTR text) override {
    text_ = text;
    return S_OK;
  }
  HRESULT setState(LONG) override { return S_OK; }
  HRESULT execute() override {
    Machine::current().calls.add(L"VbaEditor.execute", L"%s", text_);
    // The answer goes back unchanged, unlike in executeStatement, where a negative one becomes
    // E_FAIL.
    return static_cast<HRESULT>(Machine::current().calls.answer(L"VbaEditor.execute", S_OK));
  }

 private:
  std::wstring text_;
};

class EditorControls : public Counted<IVbaControlSet> {
 public:
  // Makes a new control on each call, so text has to be set and executed on the same one.
  HRESULT firstControl(IVbaControl** control) override {
    *control = new EditorControl;
    return S_OK;
  }
};

class Editor : public Counted<IVbaEditor> {
 public:
  // The mode is logged but not kept; stepMode gives 0 whatever was set.
  HRESULT setStepMode(LONG mode) override {
    Machine::current().calls.add(L"setStepMode", L"%d", mode);
    return S_OK;
  }
  HRESULT stepMode(LONG* mode) override { return giveNumber(0, mode); }
  HRESULT controlSet(LONG, IVbaControlSet** controls) override {
    *controls = new EditorControls;
    return S_OK;
  }
};

}  // namespace

// The object shares the code with the caller, whose own pointer sees the changes made through it.
IVbaProject* newCodeObject(std::shared_ptr<MacroCode> code) { return new Project(std::move(code)); }
IVbaEditor* newEditorObject() { return new Editor; }

// Takes the place as "module.procedure", logs it and tells the user that it can't be shown.
void showCode(const std::wstring& place) {
  Machine::current().calls.add(L"showCode", L"%s", place);
  kxutPrintf(L"%s can't be shown: there is no Visual Basic editor here.\n", place);
}
