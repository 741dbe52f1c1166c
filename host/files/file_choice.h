#pragma once

#include <cstddef>
#include <optional>
#include <string>

// Which file the user is asked for.
struct FileQuestion {
  const wchar_t* caption;
  const wchar_t* extension;  // with its dot
  const wchar_t* otherExtension = nullptr;
  std::wstring offered = {};
  bool saves = false;
  std::wstring own = {};        // a file that he may replace without a question
  bool mayBeMisplaced = false;  // whether an answer that begins with a command was rather meant as one
  bool readOnly = false;        // what the user wants, where that can be asked
  std::optional<std::size_t> replaced = {};  // the sum of the file that he agrees to replace
};

// Asks in a dialog or, while a script runs or FILEDIA is 0, on the command line; "~" asks for the dialog
// there. None when the user gives up or names a file that won't do, which also stops a script: what it does
// next was meant for that file.
std::optional<std::wstring> chooseFile(FileQuestion& question);

// Both ask on the command line while a script runs, else in a message box. Answers the button's id; Enter
// means yes.
int askYesNoCancel(const std::wstring& question);
// Enter means no.
bool confirm(const std::wstring& question);
// About what others have done meanwhile. What was written before can't be the answer, and is left for what it
// was meant for: then it is no.
bool confirmUnforeseen(const std::wstring& question);
