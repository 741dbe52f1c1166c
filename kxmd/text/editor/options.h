#pragma once

#include <map>
#include <string>

#include "win/types.h"

// What the user has chosen for all edits. The questions are asked unless he has chosen an answer for good.
struct InplaceOptions {
  bool hideOptions = false;  // the second row of the panel
  bool hideRuler = false;
  bool saveChanges = true;     // the last answer to the question at the end
  bool removeLeading = false;  // the blank before a number that becomes a fraction
  bool horizontalFraction = true;
  bool spellingDisabled = false;
  bool autolistDisabled = false;
  bool numberingDisabled = false;

  bool promptCopy = true;
  bool promptSave = true;
  bool promptTextStyle = true;
  bool promptNumbering = true;

  bool importsRichText = false;  // as the last file was; not kept

  // What was read or written last. The rest belongs to another session that has changed it meanwhile.
  std::map<std::wstring, DWORD> known = {};

  void loadEditorOptions();
  void saveEditorOptions();
  // Whether typed fractions are stacked: the variable MTEXTAUTOSTACK.
  static bool autoStack();
  static void setAutoStack(bool on);
  // As soon as the user changes it, for the next session takes it from here.
  void saveAutoStackVariable();
  // Kept with the user's profile.
  void loadPromptOptions();
  void savePromptOptions();
};
