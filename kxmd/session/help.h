#pragma once

struct HELPINFO;

void cmdHelp();
// Of the help key in a dialog. Answers that it was handled.
int onDialogHelpInfo(const HELPINFO*);
void cmdFeatures();
