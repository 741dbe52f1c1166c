#include "dialogs/dialog_exchange.h"

#include <algorithm>
#include <cerrno>
#include <cwchar>
#include <limits>
#include <string>

#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "kstx/message_box.h"
#include "kxbase/status.h"
#include "kxcore/units.h"
#include "strings/characters.h"
#include "strings/format.h"

namespace {

constexpr int kDecimal = 2, kCurrentUnits = -1;

template <typename Number>
[[noreturn]] void refuse(CDataExchange& exchange, std::uint32_t stringId, const wchar_t* defaultText,
                         Number min, Number max) {
  constexpr unsigned kExclamation = 0x30;
  const KxString message = messageText(stringId, defaultText);
  KxUiMessageBox(text::format(message.view(), min, max).c_str(), nullptr, kExclamation);
  exchange.Fail();
}

[[noreturn]] void refuseReal(CDataExchange& exchange, double min, double max) {
  refuse(exchange, 30193, L"请输入 %.2f 到 %.2f 之间的数", min, max);
}

std::wstring fieldText(HWND field, int size) {
  std::wstring text(static_cast<std::size_t>(size), L'\0');
  text.resize(static_cast<std::size_t>(GetWindowTextW(field, text.data(), size)));
  return text;
}

bool isWholeNumber(std::wstring_view text) {
  if (text.empty()) return false;
  if (text.front() == L'-') text.remove_prefix(1);
  return std::all_of(text.begin(), text.end(), text::isDigit);
}

}  // namespace

void ddxIntInRange(CDataExchange& exchange, int controlId, std::int32_t& value, std::int32_t min,
                   std::int32_t max, bool nonZero) {
  const HWND field = exchange.PrepareEditCtrl(controlId);
  if (!exchange.m_bSaveAndValidate) {
    SetWindowTextW(field, text::format(L"%d", value).c_str());
    return;
  }
  const std::wstring typed = fieldText(field, 64);
  if (isWholeNumber(typed)) {
    errno = 0;
    const long long number = std::wcstoll(typed.c_str(), nullptr, 10);
    const bool fits = errno == 0 && number == static_cast<std::int32_t>(number);
    if (fits) value = static_cast<std::int32_t>(number);
    if (fits && min <= value && value <= max && (value != 0 || !nonZero)) return;
  }
  if (nonZero) refuse(exchange, 30192, L"请输入 %d 到 %d 之间的整数，不能为0。", min, max);
  refuse(exchange, 30191, L"请输入 %d 到 %d 之间的整数", min, max);
}

void ddxRealInRange(CDataExchange& exchange, int controlId, double& value, double min, double max) {
  const HWND field = exchange.PrepareEditCtrl(controlId);
  if (!exchange.m_bSaveAndValidate) {
    SetWindowTextW(field, text::format(L"%.*g", 15, value).c_str());
    return;
  }
  const int status = kxdbDisToF(fieldText(field, 400).c_str(), kDecimal, &value);
  if (status != RTNORM || !(min <= value && value <= max)) refuseReal(exchange, min, max);
}

void ddxDistanceInRange(CDataExchange& exchange, int controlId, double& value, double min, double max) {
  const HWND field = exchange.PrepareEditCtrl(controlId);
  KxString shown;
  kxdbRToS3(value, kCurrentUnits, 2, shown);
  if (!exchange.m_bSaveAndValidate) {
    SetWindowTextW(field, shown);
    return;
  }
  // The field shows fewer digits than the value has, so a text that wasn't changed must not replace it.
  const std::wstring typed = fieldText(field, 400);
  const int status = shown == typed.c_str() ? RTNORM : kxdbDisToF(typed.c_str(), kCurrentUnits, &value);
  if (status != RTNORM || !(min <= value && value <= max)) refuseReal(exchange, min, max);
}
