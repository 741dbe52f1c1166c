#include "platform/machine/modules.h"

#include <dlfcn.h>

#include <algorithm>
#include <deque>

#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/strings/copy_text.h"
#include "strings/characters.h"

struct HINSTANCE__ {
  std::wstring name;
};

HMODULE moduleHandle(std::wstring_view name) {
  static std::deque<HINSTANCE__> known;
  std::wstring key = text::lower(name);
  if (key.ends_with(L".dll")) key.resize(key.size() - 4);
  const auto found =
      std::find_if(known.begin(), known.end(), [&](const HINSTANCE__& m) { return m.name == key; });
  return found == known.end() ? &known.emplace_back(HINSTANCE__{key}) : &*found;
}

// The system's viewer of help files.
static HWND htmlHelp(HWND, LPCWSTR file, UINT command, std::uintptr_t) {
  Machine::current().calls.add(L"HtmlHelpW", L"%s, %d", file, command);
  return nullptr;
}

Modules::Modules() {
  constexpr std::uintptr_t kHtmlHelp = 15;
  (*this)[L"hhctrl.ocx"].numbered[kHtmlHelp] = reinterpret_cast<FARPROC>(htmlHelp);
}

Modules::Module& Modules::operator[](std::wstring_view name) { return modules_[moduleHandle(name)]; }

Modules::Module* Modules::find(HMODULE handle) {
  const auto found = modules_.find(handle);
  return found == modules_.end() ? nullptr : &found->second;
}

HMODULE Modules::findCarrier(const std::function<bool(const Module&)>& carries) const {
  for (const auto& [handle, module] : modules_)
    if (carries(module)) return handle;
  return nullptr;
}

const DialogTemplate* Modules::findDialog(UINT id) const {
  for (const auto& [handle, module] : modules_)
    if (const auto found = module.dialogs.find(id); found != module.dialogs.end()) return &found->second;
  return nullptr;
}

const DialogTemplate* Modules::findDialog(const std::wstring& name) const {
  for (const auto& [handle, module] : modules_)
    if (const auto found = module.namedDialogs.find(name); found != module.namedDialogs.end())
      return &found->second;
  return nullptr;
}

const wchar_t* Modules::caption(const wchar_t* ofCode) const {
  const auto found = captions.find(ofCode);
  return found == captions.end() ? ofCode : found->second.c_str();
}

void Modules::translate(DialogTemplate& dialog) const {
  dialog.caption = caption(dialog.caption);
  for (ControlLine& control : dialog.controls) control.text = caption(control.text);
}

HMODULE LoadLibraryW(LPCWSTR name) {
  if (Machine* machine = Machine::find()) ++machine->modules[name].loads;
  return moduleHandle(name);
}

HMODULE GetModuleHandleW(LPCWSTR name) { return moduleHandle(name); }

BOOL FreeLibrary(HMODULE module) {
  Modules::Module* found = Machine::find() ? Machine::find()->modules.find(module) : nullptr;
  if (!found || found->loads == 0) return FALSE;
  --found->loads;
  return TRUE;
}

FARPROC GetProcAddress(HMODULE module, const char* name) {
  Modules::Module* found = Machine::find() ? Machine::find()->modules.find(module) : nullptr;
  const auto number = reinterpret_cast<std::uintptr_t>(name);
  if (number <= 0xFFFF) return found && found->numbered.contains(number) ? found->numbered[number] : nullptr;
  return found && found->library ? reinterpret_cast<FARPROC>(dlsym(found->library, name)) : nullptr;
}

int LoadStringW(HINSTANCE module, UINT id, LPWSTR buffer, int size) {
  if (!buffer || size <= 0) return 0;
  buffer[0] = L'\0';
  Modules::Module* found = Machine::find() ? Machine::find()->modules.find(module) : nullptr;
  if (!found) return 0;
  const auto string = found->strings.find(id);
  if (string == found->strings.end()) return 0;
  return static_cast<int>(text::copyTo(buffer, static_cast<std::size_t>(size), string->second));
}
