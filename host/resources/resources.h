#pragma once

#include "platform/machine/modules.h"

// What resource libraries hold for each of their users: a file each, as tables.
using DialogTable = std::map<UINT, DialogTemplate>;

using AcceleratorTable = std::map<UINT, HACCEL__>;

inline DialogTemplate page(std::vector<ControlLine> controls) {
  return {.controls = std::move(controls), .style = WS_CHILD};
}

// For the styles of a control.
constexpr DWORD kStartsHidden = WS_VISIBLE;

// The host's own dialogs, and their fields.
constexpr int kColorDialog = 99, kColorField = 100;

extern const DialogTable comparisonDialogs;
extern const DialogTable fieldDialogs;
extern const DialogTable hostDialogs;
extern const DialogTable oleDialogs;
extern const DialogTable onlineDialogs;
extern const DialogTable optionsDialogs;
extern const DialogTable referenceDialogs;
extern const DialogTable sessionDialogs;
extern const DialogTable sheetDialogs;
extern const DialogTable tableDialogs;
extern const DialogTable textDialogs;
extern const DialogTable utilityDialogs;
extern const DialogTable viewDialogs;
extern const DialogTemplate commandFontDialog;
extern const AcceleratorTable moduleAccelerators;

void addResources(Modules::Module& library);
// What the command module carries itself.
void addModuleResources(Modules::Module& module);
