#include "kxcore/product_info.h"
#include "access/local_message.h"
#include "access/owned.h"
#include "kxcore/print.h"
#include "session/about/about.h"

void cmdProductinfo() {
  const ResultBuffers information(kxapProductInfo());
  kxutPrintf(messageText(35106, L"-------------- Product informations: -----------------\n"));
  for (const KxResBuf* name = information.get(); name && name->next; name = name->next->next)
    kxutPrintf(L"%s%s\n", KxString(name->text), KxString(name->next->text));
  kxutPrintf(messageText(35107, L"-------------- Product informations End-----------------\n"));
}
