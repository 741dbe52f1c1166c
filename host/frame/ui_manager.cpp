#include "host/frame/ui_manager.h"

#include "host/host.h"
#include "kxcore/extras.h"
#include "kxcore/menu_groups.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

CVrUiManager::~CVrUiManager() = default;
CVrMenu::~CVrMenu() = default;

namespace {

MenuGroups& groups() { return Host::current().part<UiManager>().menus; }

}  // namespace

void UiManager::registerDialog(const wchar_t* name, CKdUiDialog*) {
  Machine::current().calls.add(L"registerDialog", L"%s", name);
}
void UiManager::refresh() { Machine::current().calls.add(L"refreshInterface"); }
void UiManager::refreshToolbars() { Machine::current().calls.add(L"refreshToolbars"); }
void UiManager::keepLayoutOf(const wchar_t* profile) {
  Machine::current().calls.add(L"keepLayoutOf", L"%s", profile);
}

KxString UiManager::menuGroupName(int index) const {
  return index >= 0 && index < menuGroupCount() ? menus.all()[static_cast<std::size_t>(index)].name : L"";
}
KxString UiManager::menuGroupFile(int index) const {
  return index >= 0 && index < menuGroupCount() ? menus.all()[static_cast<std::size_t>(index)].file : L"";
}
KxString UiManager::menuGroupOf(const wchar_t* file) const {
  const std::wstring path = file ? file : L"";
  if (const MenuGroup* group = menus.ofFile(path)) return group->name;
  return menus.has(path) ? path : std::wstring();
}

void UiManager::reloadAliases() { Machine::current().calls.add(L"reloadAliases"); }
void UiManager::reload() { Machine::current().calls.add(L"reloadMenu"); }

KxString kxedLoadMenuGroup(const wchar_t* file, bool beside) {
  return groups().load(file ? file : L"", beside);
}
KxString kxedMenuGroupIn(const wchar_t* file) {
  const auto group = readMenuGroup(file ? file : L"");
  return group ? group->name : std::wstring();
}
bool kxedUnloadMenuGroup(const wchar_t* group) { return group && groups().unload(group); }
bool kxedIsMenuGroupLoaded(const wchar_t* group) { return group && groups().has(group); }
bool kxedIsMenuFileLoaded(const wchar_t* file) { return file && groups().ofFile(file); }
int kxedMenuGroupCount() { return static_cast<int>(groups().names().size()); }
KxString kxedMenuGroupName(int index) {
  const std::vector<std::wstring> names = groups().names();
  return index >= 0 && static_cast<std::size_t>(index) < names.size() ? names[static_cast<std::size_t>(index)]
                                                                      : std::wstring();
}
