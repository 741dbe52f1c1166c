#include "session/vba/new_macro.h"

#include <unicode/uchar.h>

#include <algorithm>

#include "access/local_message.h"
#include "win/dialog.h"

KxString newMacroName(std::wstring_view typed) {
  typed.remove_prefix(typed.rfind(L'!') + 1);
  typed.remove_prefix(typed.rfind(L'.') + 1);
  const auto isLetter = [](wchar_t c) { return u_isalpha(static_cast<UChar32>(c)) != 0; };
  const auto isPart = [&](wchar_t c) {
    return c == L'_' || isLetter(c) || u_isdigit(static_cast<UChar32>(c));
  };
  const bool isName = !typed.empty() && isLetter(typed[0]) && std::all_of(typed.begin(), typed.end(), isPart);
  return isName ? KxString(typed) : KxString();
}

bool makeMacro(CVrVBAProject& project, const KxString& name, const KxString& description, HWND asking) {
  const BorrowedText moduleName(L"Module1"), macroName(name);
  const auto code = codeOf(project);
  const auto modules = code ? fetch(*code, &IVbaProject::modules) : CodeObject<IVbaModules>();
  if (!modules) return true;
  auto module = fetch(*modules, &IVbaModules::item, moduleName.asItem());
  if (!module) module = fetch(*modules, &IVbaModules::add, static_cast<LPCWSTR>(moduleName));
  if (!module) return true;
  const auto procedures = fetch(*module, &IVbaModule::procedures);
  if (const auto existing = procedures ? fetch(*procedures, &IVbaProcedures::item, macroName.asItem())
                                       : CodeObject<IVbaProcedure>()) {
    const int answer =
        MessageBoxW(asking, messageText(61130, L"是否替换现有宏?"), nullptr, MB_YESNO | MB_ICONQUESTION);
    if (answer != IDYES || FAILED(existing->remove())) return false;
  }
  const auto holder = fetch(*module, &IVbaModule::codeHolder);
  const auto source = holder ? fetch(*holder, &IVbaCodeHolder::codeModule) : CodeObject<IVbaCodeModule>();
  if (!source) return true;
  source->addCode(BorrowedText(KxString().format(L"Sub  %s() \nEnd Sub", name)));
  const auto made = procedures && !description.isEmpty()
                        ? fetch(*procedures, &IVbaProcedures::item, macroName.asItem())
                        : CodeObject<IVbaProcedure>();
  if (made) made->setDescription(BorrowedText(description));
  module->showProcedure(macroName);
  return true;
}
