#include "utility/customisation/menu_commands.h"

#include "access/complain.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "kxbase/status.h"
#include "kxcore/frame_services.h"
#include "kxcore/menu_groups.h"
#include "kxcore/print.h"
#include "kxcore/system.h"
#include "kxcore/ui_manager.h"
#include "utility/customisation/customisation_files.h"
#include "utility/customisation/menu_load_dialog.h"

namespace {

constexpr const wchar_t* kDialogWanted = L"~";

// None when the prompt fails, as it does for a name that no file can have.
std::optional<KxString> ask(const KxString& prompt, bool takesBlanks) {
  wchar_t typed[260];
  return getStringBuf260(takesBlanks, prompt, typed) == RTNORM ? std::optional(KxString(typed))
                                                               : std::nullopt;
}

CVrUiManager* uiManager() {
  CVrSystem* system = CVrSystem::instance();
  return system ? system->vrUiManager() : nullptr;
}

// The file that the user wants; none when he has given up, or has been told that there is none.
std::optional<KxString> askMainFile() {
  const KxString current = mainCustomizationFile();
  KxString prompt = messageText(32103, L"\n输入要加载的自定义文件的名称: ");
  if (!current.isEmpty()) prompt += L"<" + std::wstring(current.view()) + L">";
  auto typed = ask(prompt, true);
  if (!typed) return std::nullopt;
  if (*typed == kDialogWanted) return browseCustomizationFile();
  if (typed->isEmpty()) typed = current;
  auto file = resolveCustomizationFile(*typed);
  if (!file) complain(messageText(32105, L"\n加载自定义文件失败。 未找到文件 %s"), *typed);
  return file;
}

}  // namespace

void cmdMenuLoad() {
  while (useCommandLineForm()) {
    const auto typed = ask(messageText(32103, L"\n输入要加载的自定义文件的名称: "), false);
    if (!typed) return;
    if (*typed == kDialogWanted) break;
    if (typed->isEmpty()) {
      complain(messageText(32111, L"文件名不能为空\n"));
      continue;
    }
    const auto file = resolveCustomizationFile(*typed);
    if (!file) {
      kxedAlert(KxString().format(messageText(32105, L"\n加载自定义文件失败。 未找到文件 %s"), *typed));
      continue;
    }
    if (const KxString group = kxedLoadMenuGroup(*file, true); !group.isEmpty()) {
      reportLoaded(group);
      return;
    }
  }
  CMenuLoadDlg().DoModal();
}

void cmdMenuUnload() {
  if (useCommandLineForm()) {
    const auto group = ask(messageText(32104, L"\n输入要卸载的自定义组的名称: "), false);
    if (!group) return;
    if (*group != kDialogWanted) {
      if (kxedIsMenuGroupLoaded(*group))
        unloadGroup(*group);
      else
        complain(messageText(32106, L"未知的自定义组: %s\n"), *group);
      return;
    }
  }
  CMenuLoadDlg().DoModal();
}

void cmdMenu() {
  const bool isTyped = useCommandLineForm();
  const auto file = isTyped ? askMainFile() : browseCustomizationFile();
  if (!file) return;
  if (const KxString group = kxedLoadMenuGroup(*file, false); !group.isEmpty()) {
    reportLoaded(group);
    return;
  }
  const KxString complaint =
      KxString().format(messageText(32105, L"\n加载自定义文件失败。 未找到文件 %s"), *file);
  if (isTyped)
    complain(L"%s\n", complaint);
  else
    kxedAlert(complaint);
  complain(messageText(32114, L"*无效*\n"));
}

void cmdReinit() {
  CVrFrameServices* frame = hostFrameServices();
  const int answer = frame ? frame->messageBox(messageText(32107, L"重新初始化"),
                                               messageText(32108, L"重新加载PGP文件?"), MB_YESNO)
                           : IDNO;
  if (answer == IDYES && uiManager()) uiManager()->reloadAliases();
}

void cmdAiViewportsAlert() { kxutPrintf(messageText(32109, L"** 该命令不允许在模型选项卡中使用 **")); }

void cmdMnLoad() {
  if (CVrMenu* menu = uiManager() ? uiManager()->currentMenu() : nullptr) menu->reload();
}
