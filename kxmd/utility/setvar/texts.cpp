#include <optional>

#include "access/complain.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "kxbase/status.h"
#include "kxcore/app_services.h"
#include "utility/setvar/setvar.h"
#include "utility/setvar/variable_kinds.h"

namespace {

// None when the user gives up, or has nothing to say.
std::optional<KxString> askFor(const KxString& prompt, bool takesBlanks = true) {
  wchar_t typed[1024];
  if (getStringBuf1024(takesBlanks, prompt, typed) != RTNORM || !*typed) return std::nullopt;
  return KxString(typed);
}

bool canNameLayer(std::wstring_view name) {
  return text::trim(name, L" ") == name && name.find_first_of(L"<>/\\?*|,=`\":;") == name.npos;
}

// While a text style is asked for.
class StyleInput {
 public:
  explicit StyleInput(bool isStyle)
      : services_(isStyle ? KxDbHostAppServices::cast(kxdbHostApplicationServices()) : nullptr),
        before_(services_ ? services_->styleInputSwitch() : short{0}) {
    if (services_) services_->setStyleInputSwitch(1);
  }
  ~StyleInput() {
    if (services_) services_->setStyleInputSwitch(before_);
  }
  StyleInput(const StyleInput&) = delete;
  StyleInput& operator=(const StyleInput&) = delete;

 private:
  KxDbHostAppServices* const services_;
  const short before_;
};

KxString globalName(const KxString& typed) {
  if (typed.compareNoCase(messageText(34346, L"ByLayer").view()) == 0) return L"ByLayer";
  return typed.compareNoCase(messageText(34347, L"ByBlock").view()) == 0 ? KxString(L"ByBlock") : typed;
}

}  // namespace

CVrCmdSetvar::State CVrCmdSetvar::askText() {
  const bool isTransparency = name_ == L"CETRANSPARENCY", isProperty = isTransparency || name_ == L"CECOLOR";
  const StyleInput input(name_ == L"DIMTXSTY");
  const auto typed = askFor(usualPrompt(), !isProperty);
  if (!typed) return State::Done;
  if (name_ == L"DIMLAYER" && !canNameLayer(typed->view())) {
    refuse();
    return State::Text;
  }
  if (setText(isProperty ? globalName(*typed) : *typed)) return State::Done;
  if (!isTransparency) {
    refuse();
    return State::Done;
  }
  complain(messageText(31942, L"\nRequires an integer between 0 and 90 or ByLayer/ByBlock."));
  return State::Text;
}

CVrCmdSetvar::State CVrCmdSetvar::askDottedText() {
  const auto typed = askFor(prompt(31914, L"\n输入 %s 的新值，或输入 . 表示无 <%s>:"));
  if (!typed) return State::Done;
  const bool isNone = *typed == L"." && !keepsDot(name_.view());
  if (!setText(isNone ? KxString() : *typed)) refuse();
  return State::Done;
}

CVrCmdSetvar::State CVrCmdSetvar::askBlock() {
  const auto typed = askFor(prompt(31915, L"\n输入 %s 的新值，或输入“.”表示默认值 <%s>:"));
  if (!typed || setText(*typed)) return State::Done;
  complain(messageText(31937, L"\n块“%s”尚未定义"), *typed);
  refuse();
  return State::Done;
}

CVrCmdSetvar::State CVrCmdSetvar::askUcsBase() {
  const auto typed = askFor(prompt(31916, L"\n输入 %s 的新值，或输入“.”表示世界坐标系 <%s>:"));
  if (typed && !setText(*typed)) refuse();
  return State::Done;
}
