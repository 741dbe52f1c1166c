#pragma once

#include "afx/wnd.h"
#include "kxbase/string.h"

constexpr DWORD OFN_READONLY = 0x0001;
constexpr DWORD OFN_OVERWRITEPROMPT = 0x0002;
constexpr DWORD OFN_HIDEREADONLY = 0x0004;
constexpr DWORD OFN_ENABLEHOOK = 0x0020;
constexpr DWORD OFN_FILEMUSTEXIST = 0x1000;

// Gets the message registered as "commdlg_FileNameOK" with the dialog's record when the user has chosen a
// name, which it may change. Other than 0 keeps the dialog open.
using LPOFNHOOKPROC = std::uintptr_t (*)(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);

struct OPENFILENAMEW {
  DWORD Flags = 0;
  LPWSTR lpstrFile = nullptr;
  DWORD nMaxFile = 0;
  LPCWSTR lpstrTitle = nullptr;
  LPOFNHOOKPROC lpfnHook = nullptr;
};

// The system's dialog for one file. Filters stand as "text|patterns|text|patterns||".
class CKdUiFileDialog {
 public:
  CKdUiFileDialog(BOOL opens, const wchar_t* defaultExtension = nullptr, const wchar_t* fileName = nullptr,
                  DWORD flags = OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT, const wchar_t* filters = nullptr,
                  CWnd* parent = nullptr);

  // Answers 1 when the user chose.
  int DoModal();
  const KxString& GetPathName() const { return path_; }

  OPENFILENAMEW m_ofn;

 private:
  class Dialog;

  BOOL opens_;
  KxString defaultExtension_;
  KxString fileName_;
  KxString filters_;
  CWnd* parent_;
  KxString path_;
};
