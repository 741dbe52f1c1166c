#include "utility/setvar/variable_text.h"

#include <algorithm>

#include "access/complain.h"
#include "access/local_message.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/units.h"
#include "kxcore/variables.h"
#include "utility/setvar/variable_kinds.h"

namespace {

constexpr int kOfDrawing = -1;

// A blank would end the user's answer, so 2 1/2 is shown as 2-1/2.
KxString length(double value) {
  KxString text;
  kxdbRToS3(value, kOfDrawing, kOfDrawing, text);
  std::wstring typed(text.view());
  std::replace(typed.begin(), typed.end(), L' ', L'-');
  return KxString(typed);
}

// As it is asked for, so that what is shown can be typed.
KxString angle(const KxString& name, int type, double value) {
  const bool isOrientation =
      isOrientationVariable(name.view()) || (type == RTORINT && !isAngleVariable(name.view()));
  KxString text;
  (isOrientation ? kxdbAngToS2 : kxdbAngToS)(value, kOfDrawing, kOfDrawing, text);
  std::wstring typed(text.view());
  std::erase(typed, L' ');  // of bearings
  return KxString(typed);
}

KxString real(const KxString& name, double value) {
  constexpr int kDecimal = 2, kPlaces = 4;
  if (isAngleVariable(name.view()) || isOrientationVariable(name.view())) return angle(name, RTREAL, value);
  if (!hasFixedPrecision(name.view())) return length(value);
  KxString text;
  kxdbRToS3(value, kDecimal, kPlaces, text);
  return text;
}

KxString whole(const KxString& name, const KxResBuf& value) {
  if (value.type == RTSHORT && isSwitchVariable(name.view()))
    return value.integer ? messageText(31907, L"开(ON)") : messageText(31908, L"关(OFF)");
  return KxString().format(L"%d", value.integer);
}

KxString textOf(const KxString& name, const KxResBuf& value) {
  const KxGePoint3d& point = value.point;
  switch (value.type) {
    case RTREAL:
      return real(name, value.real);
    case RTPOINT:
      return KxString().format(L"%s,%s", length(point.x), length(point.y));
    case RT3DPOINT:
      return KxString().format(L"%s,%s,%s", length(point.x), length(point.y), length(point.z));
    case RTSHORT:
    case RTLONG:
      return whole(name, value);
    case RTANG:
    case RTORINT:
      return angle(name, value.type, value.real);
    case RTSTR:
      return KxString().format(L"\"%s\"", value.text);
    default:
      return {};
  }
}

KxString shortened(const KxString& text) {
  constexpr std::size_t kMost = 60;
  const std::wstring_view all = text.view();
  return all.size() > kMost ? KxString(std::wstring(all.substr(0, kMost)) + L"...") : text;
}

}  // namespace

std::optional<KxString> formatSysvarValue(const KxString& name) {
  KxResBuf value;
  if (kxedGetVar(name, &value) != RTNORM) return std::nullopt;
  const KxString text = textOf(name, value);
  kxutDelBuffer(value.text);
  return text;
}

void printSysvarLine(const KxString& name, SysvarLine line) {
  const auto value = formatSysvarValue(name);
  if (!value) return;
  const bool isReadOnly = line == SysvarLine::InBlockEditor || vrdbIsReadOnlySysvar(name);
  const KxString mark = isReadOnly ? messageText(31906, L"(只读)") : KxString();
  if (line == SysvarLine::One)
    kxutPrintf(L"\n%s   %s %s", name, *value, mark);
  else if (line == SysvarLine::OfMany)
    kxutPrintf(L"\n%-25s   %-40s %s", name, shortened(*value), mark);
  else
    kxutPrintf(L"\n%s = %s %s", name, *value, mark);
  if (line == SysvarLine::InBlockEditor) complain(messageText(31940, L"\n编辑块时无法修改 %s。"), name);
}
