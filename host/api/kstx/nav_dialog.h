#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "win/types.h"

class CWnd;

// A kind of files that a file dialog offers.
class CNavFilter {
 public:
  // Patterns such as "*.qlx;*.dll".
  explicit CNavFilter(const wchar_t* patterns) : patterns_(patterns) {}

  void SetDescription(const wchar_t* text) { description_ = text; }
  const KxString& GetDescription() const { return description_; }
  const KxString& GetPatterns() const { return patterns_; }

 private:
  KxString patterns_;
  KxString description_;
};
using CNavFilterArray = KxArray<CNavFilter>;

// A file that was chosen.
class CNavData {
 public:
  explicit CNavData(const wchar_t* path) : path_(path) {}
  const KxString& GetText() const { return path_; }

 private:
  KxString path_;
};
using CNavDataArray = KxArray<CNavData>;

// The host's dialog for choosing files to read or one to write. Names are taken from its folder on.
class CKxUiNavDialog {
 public:
  CKxUiNavDialog(CNavDataArray& chosen, const CNavFilterArray& filters, CWnd* owner = nullptr)
      : chosen_(chosen), filters_(filters), owner_(owner) {}
  virtual ~CKxUiNavDialog();

  // The name under which the host remembers how the user left the dialog.
  void SetDialogName(const wchar_t* name) { name_ = name; }
  void SetDialogCaption(const wchar_t* caption) { caption_ = caption; }
  void SetInitialFileName(const wchar_t* path) { fileName_ = path; }
  // Where the dialog starts when the name has no folder of its own.
  void SetDefaultInitialFolder(const wchar_t* folder) { folder_ = folder; }
  // The first of the patterns gives a name without an extension its own.
  void SetDefaultExtension(const wchar_t* patterns) { defaultExtension_ = patterns; }
  // Otherwise only files that a filter names.
  void SetAcceptAnyFileExtension(bool accept) { anyExtension_ = accept; }
  // Otherwise the file must exist.
  void SetCreatingFile(bool creating) { creating_ = creating; }
  // A folder that exists, instead of a file.
  void SetChoosingFolder(bool folder) { choosingFolder_ = folder; }
  void SetConfirmReplace(bool confirm) { confirmReplace_ = confirm; }
  // Several names stand in quotes.
  void SetMultipleSelection(bool several) { several_ = several; }
  void SetPreviewHidden(bool hidden) { previewHidden_ = hidden; }
  // The filter that is chosen at first, and then the one that the user chose. One beyond them is the first.
  void SetFilterIndex(int index) { filter_ = index; }
  int GetFilterIndex() const { return filter_; }
  void SetReadOnlyHidden(bool hidden) { readOnlyHidden_ = hidden; }
  bool GetReadOnly() const { return readOnly_; }

  // Answers 1 when the user chose.
  int DoModal();

 protected:
  // Asked before a name is looked for, and may change it. Answers whether the dialog may go on with it.
  virtual bool OnFileNameOk(HWND dialog, KxString& path);

 private:
  class Window;

  CNavDataArray& chosen_;
  const CNavFilterArray& filters_;
  CWnd* owner_;
  KxString name_;
  KxString caption_;
  KxString fileName_;
  KxString folder_;
  KxString defaultExtension_;
  int filter_ = 0;
  bool anyExtension_ = true;
  bool creating_ = false;
  bool choosingFolder_ = false;
  bool confirmReplace_ = true;
  bool several_ = false;
  bool previewHidden_ = false;
  bool readOnlyHidden_ = false;
  bool readOnly_ = false;
};
