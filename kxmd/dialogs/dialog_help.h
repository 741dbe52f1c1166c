#pragma once

struct HELPINFO;

// Of the help key in a dialog. Answers that it was handled.
int onDialogHelpInfo(const HELPINFO*);
