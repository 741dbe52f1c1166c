#include "platform/controls/tool_tips.h"

#include "platform/machine/machine.h"
#include "platform/machine/windows.h"

std::wstring toolTipOf(HWND control) {
  const Windows& windows = Machine::current().windows;
  for (auto at = windows.find(GetParent(control)); at; at = windows.find(at->parent))
    for (const HWND child : at->children) {
      const auto tips = std::dynamic_pointer_cast<ToolTips>(windows.find(child)->control);
      if (tips && tips->isActive && tips->texts.contains(control)) return tips->texts[control];
    }
  return L"";
}
