#include "utility/setvar/setvar.h"

#include <algorithm>

#include "access/bearings.h"
#include "access/complain.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "kxbase/registry.h"
#include "kxbase/status.h"
#include "kxbase/wildcards.h"
#include "kxcore/listing.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/text_window.h"
#include "kxcore/variables.h"
#include "strings/one_of.h"
#include "utility/setvar/variable_kinds.h"
#include "utility/setvar/variable_text.h"

CVrCmdSetvar::~CVrCmdSetvar() { kxutDelBuffer(value_.text); }

void CVrCmdSetvar::run() {
  bool isNamedByHost = false;
  kxedGetLastVar(name_, isNamedByHost);
  State state = isNamedByHost ? State::Choose : State::Name;
  while (state != State::Done) state = step(state);
}

CVrCmdSetvar::State CVrCmdSetvar::step(State state) {
  constexpr int kNoRules = 8, kNotZeroOrNegative = RSG_NOZERO | RSG_NONEG;
  const bool isArcLength = name_ == L"REVCLOUDAPPROXARCLEN";
  switch (state) {
    case State::Name:
      return askName();
    case State::List:
      return list();
    case State::Choose:
      return choose();
    case State::Switch:
      return askSwitch();
    case State::Short:
      return askShort();
    case State::Long:
      return askLong();
    case State::Distance:
      return askReal(isArcLength ? kNoRules | RSG_NONEG : kNoRules, kxedGetDist);
    case State::Real:
      return askReal(kNotZeroOrNegative, [](const KxGePoint3d*, const wchar_t* prompt, double& value) {
        return kxedGetReal(prompt, value);
      });
    case State::Angle:
      return askReal(kNoRules, [](const KxGePoint3d* base, const wchar_t* prompt, double& value) {
        const TemporaryVariable counterClockwise(L"ANGDIR", 0);  // as it is shown
        const int status = kxedGetAngle(base, prompt, value);
        if (status == RTNORM && isBearingTyped()) value += realVariable(L"ANGBASE").value_or(0);
        return status;
      });
    case State::Orientation:
      return askReal(kNoRules, kxedGetOrient);
    case State::Text:
      return askText();
    case State::DottedText:
      return askDottedText();
    case State::Block:
      return askBlock();
    case State::UcsBase:
      return askUcsBase();
    case State::PlanePoint:
      return askPlanePoint();
    case State::SpacePoint:
      return askSpacePoint();
    case State::Done:
      break;
  }
  return State::Done;
}

CVrCmdSetvar::State CVrCmdSetvar::askName() {
  const KxString prompt = name_.isEmpty()
                              ? messageText(31901, L"\n输入变量名或 [?]: ")
                              : KxString().format(messageText(31902, L"\n输入变量名或 [?] <%s>:"), name_);
  KxString typed;
  if (kxedGetString(0, prompt, typed) != RTNORM) return State::Done;
  if (typed.isEmpty()) return State::Choose;
  if (typed == L"?" || typed == L"_?") return State::List;
  if (!kxedHasVar(typed)) {
    complain(messageText(31903, L"\n变量名未知。键入 SETVAR ? 列出变量。"));
    return State::Done;
  }
  name_ = text::upper(typed.view());
  kxedSetLastVar(name_, false);
  return State::Choose;
}

CVrCmdSetvar::State CVrCmdSetvar::list() {
  const KxString none = messageText(31905, L"\n未找到匹配的变量。");
  KxString pattern;
  if (kxedGetString(0, messageText(31904, L"\n输入要列出的变量 <*>: "), pattern) != RTNORM)
    return State::Done;
  if (pattern.isEmpty()) pattern = L"*";
  if (pattern.view().find_first_of(L"*?~") == std::wstring_view::npos) {
    if (!kxedHasVar(pattern)) {
      kxutPrintf(none);
      return State::Done;
    }
    kxedTextScr();
    printSysvarLine(text::upper(pattern.view()), SysvarLine::One);
    return State::Done;
  }
  const auto* variables = KxRxDictionary::cast(kxrxSysRegistry()->at(L"KXDB_SYSVARDICT"));
  if (!variables) return State::Done;
  kxedTextScr();
  kxedSetPrintfPageMode(true);
  bool isAnyFound = false, isCancelled = false;
  for (const auto& [name, object] : variables->entries()) {
    isCancelled = kxedListCancelled();
    if (isCancelled) break;
    if (kxutWcMatchEx(name.c_str(), pattern, true) != RTNORM) continue;
    isAnyFound = true;
    printSysvarLine(name, SysvarLine::OfMany);
  }
  if (!isAnyFound && !isCancelled) kxutPrintf(none);
  kxedSetPrintfPageMode(false);
  return State::Done;
}

CVrCmdSetvar::State CVrCmdSetvar::choose() {
  if (name_.isEmpty()) return State::Done;
  if (vrdbIsReadOnlySysvar(name_)) {
    printSysvarLine(name_, SysvarLine::Plain);
    return State::Done;
  }
  if (integerVariable(L"BLOCKEDITOR").value_or(0) != 0 && (name_ == L"CTAB" || name_ == L"TILEMODE")) {
    printSysvarLine(name_, SysvarLine::InBlockEditor);
    return State::Done;
  }
  if (kxedGetVar(name_, &value_) != RTNORM) return State::Done;
  kxutDelBuffer(value_.text);
  return stateForType();
}

CVrCmdSetvar::State CVrCmdSetvar::stateForType() const {
  const std::wstring_view name = name_.view();
  const bool isOrientation = isOrientationVariable(name);
  switch (value_.type) {
    case RTREAL:
      if (isOrientation) return State::Orientation;
      if (isAngleVariable(name)) return State::Angle;
      return name == L"LTSCALE" ? State::Real : State::Distance;
    case RTPOINT:
      return State::PlanePoint;
    case RTSHORT:
      return isSwitchVariable(name) ? State::Switch : State::Short;
    case RTANG:
      return isOrientation ? State::Orientation : State::Angle;
    case RTSTR:
      if (name == L"UCSBASE") return State::UcsBase;
      if (isBlockVariable(name)) return State::Block;
      return takesDotForNone(name) ? State::DottedText : State::Text;
    case RTORINT:
      return State::Orientation;
    case RT3DPOINT:
      return State::SpacePoint;
    case RTLONG:
      return State::Long;
    default:
      return State::Done;
  }
}

namespace {

// In the user's language.
KxString withLocalNames(const KxString& value) {
  std::wstring text = text::upper(value.view());
  bool isReplaced = false;
  for (const auto& [name, local] : {std::pair(std::wstring_view(L"BYLAYER"), messageText(34346, L"ByLayer")),
                                    std::pair(std::wstring_view(L"BYBLOCK"), messageText(34347, L"ByBlock"))})
    if (const std::size_t at = text.find(name); at != text.npos) {
      text.replace(at, name.size(), local.view());
      isReplaced = true;
    }
  return isReplaced ? KxString(text) : value;
}

}  // namespace

KxString CVrCmdSetvar::prompt(unsigned message, const wchar_t* text) const {
  const KxString value = formatSysvarValue(name_).value_or(KxString());
  const bool isWorld = name_ == L"UCSBASE" && value == L"\"\"";
  return KxString().format(messageText(message, text), name_,
                           isWorld ? messageText(31938, L"\"*世界*\"") : withLocalNames(value));
}

KxString CVrCmdSetvar::usualPrompt() const { return prompt(31909, L"\n输入 %s 的新值 <%s>: "); }

bool CVrCmdSetvar::set(KxString* refusal) { return kxedSetVarEx(name_, &value_, refusal, 0) == RTNORM; }

bool CVrCmdSetvar::setText(const KxString& text) {
  kxutDelBuffer(value_.text);
  value_.text = kxutNewString(text);
  return set();
}

void CVrCmdSetvar::refuse() const { complain(messageText(31910, L"\n%s无法设置为该值。\n*无效*"), name_); }

CVrCmdSetvar::State CVrCmdSetvar::setOrRefuse() {
  if (!set()) refuse();
  return State::Done;
}

CVrCmdSetvar::State CVrCmdSetvar::askSwitch() {
  constexpr int kRules = 8 | RSG_OTHER;
  const auto askAgain = [] {
    complain(messageText(31911, L"\n仅需要 0 或 1, 或选项关键字。"));
    return State::Switch;
  };
  kxedInitGet(kRules, keywordText(10207, L"ON OFF True False Yes No _ON OFF True False Yes No"));
  short number = 0;
  const int status = kxedGetShort(usualPrompt(), number);
  if (status != RTNORM && status != RTKWORD) return State::Done;
  if (status == RTKWORD) {
    KxString typed;
    kxedGetInput(typed);
    const bool isOn = text::isOneOf(typed.view(), {L"ON", L"True", L"Yes"});
    if (!isOn && !text::isOneOf(typed.view(), {L"OFF", L"False", L"No"})) return askAgain();
    number = isOn;
  }
  value_.integer = number;
  if (!set()) return askAgain();
  if (name_ == L"DIMASO") {
    setIntegerVariable(L"DIMASSOC", number);
    kxutPrintf(number ? messageText(31944, L"\n不再支持 DIMASO，DIMASSOC 已被设置为 1。")
                      : messageText(31943, L"\n不再支持 DIMASO，DIMASSOC 已被设置为 0。"));
  }
  return State::Done;
}

template <typename Ask>
CVrCmdSetvar::State CVrCmdSetvar::askReal(int rules, Ask ask) {
  kxedInitGet(rules, nullptr);
  if (ask(nullptr, usualPrompt(), value_.real) != RTNORM) return State::Done;
  if (set()) return State::Done;
  if (name_ == L"PERSPECTIVECLIP")
    kxutPrintf(messageText(31941, L"\nValue is a percentage, between %s and %s."), L"0.01", L"10.0");
  refuse();
  return State::Done;
}

void cmdSetvar() { CVrCmdSetvar().run(); }
