#include "host/resources/resources.h"

void addResources(Modules::Module& library) {
  library.icons = {L"LOGO",       L"PURGEROOT",   L"DINSER",   L"DIMSTY",       L"LAYERS",
                   L"LINETYPE",   L"SHAPE",       L"TXTSTYLE", L"MLINESTYLE",   L"PLOTSTYLE",
                   L"TABLESTYLE", L"REGAPP",      L"SPHERE",   L"GOUREDGES",    L"MLEADERSTYLE",
                   L"NEWGROUP",   L"DEFAULTICON", L"SHEETSET", L"VIEWCATEGORY", L"SHEETVIEW"};
  // Those of the About box: its background, and its button as it is, under the mouse and pressed.
  library.bitmaps = {{42243, {{480, 320}, RGB(245, 247, 250)}},
                     {42244, {{24, 24}, RGB(200, 200, 200)}},
                     {42245, {{24, 24}, RGB(65, 127, 249)}},
                     {42246, {{24, 24}, RGB(40, 90, 200)}},
                     // The ways to write a stack and its places on the line, side by side.
                     {64566, {{4 * 16, 16}, RGB(255, 0, 0)}},
                     {64567, {{3 * 24, 24}, RGB(255, 0, 0)}}};
  const DialogTable* const tables[] = {
      &comparisonDialogs, &fieldDialogs, &hostDialogs,  &oleDialogs,  &onlineDialogs, &referenceDialogs,
      &sessionDialogs,    &sheetDialogs, &tableDialogs, &textDialogs, &viewDialogs,
  };
  for (const DialogTable* table : tables) library.dialogs.insert(table->begin(), table->end());
}

void addModuleResources(Modules::Module& module) {
  module.accelerators = moduleAccelerators;
  // Of the buttons for formatting texts, and of the dialog for fractions.
  constexpr std::pair<int, int> kIcons[] = {{105, 105},     {64374, 64409}, {64415, 64427},
                                            {64430, 64433}, {64435, 64438}, {64594, 64594}};
  for (const auto& [first, last] : kIcons)
    for (int id = first; id <= last; ++id) module.icons.insert(std::to_wstring(id));
}
