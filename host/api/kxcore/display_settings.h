#pragma once

#include "win/gdi.h"

class KxApDocument;

// What layouts show: 1 their tabs, 2 the printable area, 3 the paper and 4 its shadow; and what a new one
// begins with: 5 its page setup, 6 a viewport.
class CVrLayoutDisplay {
 public:
  virtual ~CVrLayoutDisplay();
  virtual bool option(int number) const = 0;
  virtual void setOption(int number, bool on) = 0;
};
CVrLayoutDisplay* kxedLayoutDisplay();

// Of how many lines a circle consists in the viewport where the user works. Both answer 5100.
int kxedGetCurVportCircleSides(int& sides);
int kxedSetCurVportCircleSides(int sides);

void kxedGetCmdBarFont(LOGFONTW& font);
void kxedSetCmdBarFont(const LOGFONTW& font);

// Whether this edition has no tabs for files.
bool kxedHidesFileTabs();

void kxedUpdateScrollBars(KxApDocument* document);
void kxedRefreshDocumentWindows(KxApDocument* document);

// The host's own dialogs.
void kxedEnvColorDialog(int context, int element);
void kxedBeditSettingsDialog();
void kxedLWeightDialog();
using KxScaleListDialog = void (*)();
KxScaleListDialog getScaleListEditDialogFun();  // or null
