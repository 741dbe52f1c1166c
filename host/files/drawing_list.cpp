#include "host/files/drawing_list.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"

void chooseOpenDrawing() {
  Documents& documents = Host::current().documents;
  const auto& all = documents.all();
  for (std::size_t i = 0; i < all.size(); ++i)
    kxutPrintf(L"%c%3d  %s%s\n", all[i].get() == documents.current() ? L'>' : L' ', static_cast<int>(i + 1),
               all[i]->name, all[i]->isModified() ? L", with unsaved changes" : L"");
  if (all.empty()) kxutPrintf(L"No drawing is open.\n");
  int number = 0;
  if (all.size() > 1 && kxedGetIntInRange(L"Enter the number of the drawing to go to: ", 1,
                                          static_cast<int>(all.size()), number) == RTNORM)
    documents.activate(all[static_cast<std::size_t>(number - 1)].get());
}
