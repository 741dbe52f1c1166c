#include "host/resources/resources.h"

void addResources(Modules::Module& library) {
  library.icons = {L"LOGO",
                   L"PURGEROOT",
                   L"DINSER",
                   L"DIMSTY",
                   L"LAYERS",
                   L"LINETYPE",
                   L"SHAPE",
                   L"TXTSTYLE",
                   L"MLINESTYLE",
                   L"PLOTSTYLE",
                   L"TABLESTYLE",
                   L"REGAPP",
                   L"SPHERE",
                   L"GOUREDGES",
                   L"MLEADERSTYLE",
                   L"NEWGROUP",
                   L"DEFAULTICON",
                   L"SHEETSET",
                   L"VIEWCATEGORY",
                   L"SHEETVIEW",
                   L"PERFORMANCE_HELP",
                   L"STATUS_RECONCILEDLAYER"};
  // Those of the About box: its background, and its button as it is, under the mouse and pressed.
  library.bitmaps = {{42243, {{480, 320}, RGB(245, 247, 250)}},
                     {42244, {{24, 24}, RGB(200, 200, 200)}},
                     {42245, {{24, 24}, RGB(65, 127, 249)}},
                     {42246, {{24, 24}, RGB(40, 90, 200)}},
                     // Check boxes: none, unticked, ticked and mixed.
                     {42237, {{4 * 13, 13}, RGB(255, 255, 255)}},
                     // The ways to write a stack and its places on the line, side by side.
                     {64566, {{4 * 16, 16}, RGB(255, 0, 0)}},
                     {64567, {{3 * 24, 24}, RGB(255, 0, 0)}}};
  const DialogTable* const tables[] = {
      &comparisonDialogs, &fieldDialogs,     &hostDialogs,    &oleDialogs,   &onlineDialogs,
      &optionsDialogs,    &referenceDialogs, &sessionDialogs, &sheetDialogs, &tableDialogs,
      &textDialogs,       &utilityDialogs,   &viewDialogs,
  };
  for (const DialogTable* table : tables) library.dialogs.insert(table->begin(), table->end());
  library.namedDialogs.emplace(L"CMDBARFONTDLG", commandFontDialog);
}

void addModuleResources(Modules::Module& module) {
  module.accelerators = moduleAccelerators;
  // Of the places for files, side by side.
  module.bitmaps[10016] = {{31 * 20, 20}, RGB(255, 0, 255)};
  // Of the buttons for formatting texts and for tables, and of the dialog for fractions.
  constexpr std::pair<int, int> kIcons[] = {
      {105, 105},     {64374, 64409}, {64415, 64427}, {64430, 64433},
      {64435, 64438}, {64594, 64594}, {64656, 64694}, {LOWORD(72000), LOWORD(72001)}};
  for (const auto& [first, last] : kIcons)
    for (int id = first; id <= last; ++id) module.icons.insert(std::to_wstring(id));
}
