/*
 * Gives the caption for a unit number, looked up by its Chinese name.
 */
#include "kxcore/unit_names.h"

#include "platform/machine/machine.h"
#include "platform/machine/modules.h"

KxString kxedGetUnitsValueString(int unit) {
  // The order is the numbering: unit 4 is the millimetre. Inserting a name would shift all later
  // ones; numbers outside the table give an empty text.
  static constexpr const wchar_t* kNames[] = {
      L"无单位",   L"英寸", L"英尺",   L"英里",     L"毫米",     L"厘米",   L"米",      L"千米", L"微英寸",
      L"密耳",     L"码",   L"埃",     L"纳米",     L"微米",     L"分米",   L"十米",    L"百米", L"百万公里",
      L"天文单位", L"光年", L"秒差距", L"测量英尺", L"测量英寸", L"测量码", L"测量英里"};
  const bool isKnown = unit >= 0 && unit < static_cast<int>(std::size(kNames));
  return isKnown ? Machine::current().modules.caption(kNames[unit]) : L"";
}
