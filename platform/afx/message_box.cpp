#include "afx/dialog.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/user/user.h"
#include "win/dialog.h"

namespace {

// The buttons of each type of box, in their order.
const std::vector<int> kButtons[] = {
    {IDOK},        {IDOK, IDCANCEL},    {IDABORT, IDRETRY, IDIGNORE}, {IDYES, IDNO, IDCANCEL},
    {IDYES, IDNO}, {IDRETRY, IDCANCEL},
};

constexpr const wchar_t* kTexts[] = {L"",     L"确定", L"取消", L"中止", L"重试",
                                     L"忽略", L"是",   L"否",   L"关闭", L"帮助"};  // by their ids

class MessageBox : public CDialog {
 public:
  MessageBox(const DialogTemplate& from, CWnd* owner, int defaultButton)
      : CDialog(from, owner), defaultButton_(defaultButton) {}

 protected:
  BOOL OnInitDialog() override {
    ::SetFocus(::GetDlgItem(m_hWnd, defaultButton_));
    return FALSE;
  }

  // Esc closes a box that can be cancelled or can only be read. For who types whole lines it is also
  // the answer No, since nothing else would do.
  BOOL OnCommand(WPARAM wParam, LPARAM) override {
    const int id = LOWORD(wParam);
    if (::GetDlgItem(m_hWnd, id))
      EndDialog(id);
    else if (typesWholeLines(Machine::current().user.typist) && ::GetDlgItem(m_hWnd, IDNO))
      EndDialog(IDNO);
    else if (defaultButton_ == IDOK)
      EndDialog(IDOK);
    return TRUE;
  }

 private:
  int defaultButton_;
};

}  // namespace

const wchar_t* buttonText(int id) { return Machine::current().modules.caption(kTexts[id]); }

int MessageBoxW(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type) {
  const std::vector<int>& buttons = kButtons[std::min<std::size_t>(type & 0xF, std::size(kButtons) - 1)];
  const std::size_t defaultButton = std::min<std::size_t>(type >> 8 & 0xF, buttons.size() - 1);
  DialogTemplate box{.caption = caption ? caption : L"", .channel = Channel::MessageBox};
  box.controls.push_back({kNoId, ControlKind::Label, text ? text : L""});
  for (const int id : buttons) box.controls.push_back({id, ControlKind::Push, buttonText(id)});
  return static_cast<int>(MessageBox(box, CWnd::FromHandle(owner), buttons[defaultButton]).DoModal());
}
