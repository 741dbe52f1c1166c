#include "utility/select_all.h"

#include "access/local_message.h"
#include "access/owned.h"
#include "kxbase/status.h"
#include "kxcore/print.h"

void cmdAiSelAll() {
  constexpr int kType = 5020, kOperator = -4;
  kxutPrintf(messageText(32001, L"正在选择对象..."));
  const ResultBuffers filter(
      kxutBuildList(kOperator, L"<NOT", kType, L"PROPERTIESUSERPARAMETER", kOperator, L"NOT>"));
  SelectionSet all;
  if (kxedSSGet(L"ALL:C:P", nullptr, nullptr, filter.get(), all.name) == RTNORM)
    kxedSSSetFirst(&all.name, &all.name);
  kxutPrintf(messageText(32002, L"完成。\n"));
}
