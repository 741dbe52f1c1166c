#pragma once

#include "win/controls.h"
#include "win/gdi.h"

constexpr wchar_t RICHEDIT_CLASSW[] = L"RichEdit20W";
constexpr const wchar_t* CF_RTF = L"Rich Text Format";  // the name of the clipboard's format

// Which members of a character format are given, and which of its effects are on.
constexpr DWORD CFM_BOLD = 0x1, CFE_BOLD = CFM_BOLD;
constexpr DWORD CFM_ITALIC = 0x2, CFE_ITALIC = CFM_ITALIC;
constexpr DWORD CFM_UNDERLINE = 0x4, CFE_UNDERLINE = CFM_UNDERLINE;
constexpr DWORD CFM_STRIKEOUT = 0x8, CFE_STRIKEOUT = CFM_STRIKEOUT;
constexpr DWORD CFM_PROTECTED = 0x10, CFE_PROTECTED = CFM_PROTECTED;  // only its owner lets it be changed
constexpr DWORD CFE_SUBSCRIPT = 0x10000, CFE_SUPERSCRIPT = 0x20000;   // never both
constexpr DWORD CFM_SUBSCRIPT = CFE_SUBSCRIPT | CFE_SUPERSCRIPT, CFM_SUPERSCRIPT = CFM_SUBSCRIPT;
constexpr DWORD CFM_COOKIE = 0x01000000;
constexpr DWORD CFM_BACKCOLOR = 0x04000000;
constexpr DWORD CFM_CHARSET = 0x08000000;
constexpr DWORD CFM_FACE = 0x20000000;
constexpr DWORD CFM_COLOR = 0x40000000;
constexpr DWORD CFM_SIZE = 0x80000000;

constexpr int LF_FACESIZE = 32;

struct CHARFORMAT2W {
  UINT cbSize = sizeof(CHARFORMAT2W);
  DWORD dwMask = 0;
  DWORD dwEffects = 0;
  LONG yHeight = 0;  // in twentieths of a point
  COLORREF crTextColor = 0;
  BYTE bCharSet = 0;
  BYTE bPitchAndFamily = 0;
  wchar_t szFaceName[LF_FACESIZE] = {};
  COLORREF crBackColor = 0xFFFFFF;
  DWORD dwCookie = 0;  // the owner's own mark, which stays with the character

  friend bool operator==(const CHARFORMAT2W&, const CHARFORMAT2W&) = default;
};

// The break that ends a paragraph counts as one character.
struct CHARRANGE {
  LONG cpMin = 0;
  LONG cpMax = 0;  // -1 for the end
};

// Gives the next bytes, at most so many, and how many there are. Anything but 0 breaks off.
using EDITSTREAMCALLBACK = DWORD (*)(std::uintptr_t cookie, BYTE* bytes, LONG most, LONG* count);
struct EDITSTREAM {
  std::uintptr_t dwCookie = 0;
  DWORD dwError = 0;
  EDITSTREAMCALLBACK pfnCallback = nullptr;
};

constexpr int SF_TEXT = 1, SF_RTF = 2;             // what a stream holds
constexpr int SCF_DEFAULT = 0, SCF_SELECTION = 1;  // which characters a format is for
constexpr DWORD IMF_AUTOFONT = 0x2;                // gives characters other fonts than they are given

// What the owner wants to hear of.
constexpr DWORD ENM_CHANGE = 0x00000001;
constexpr DWORD ENM_PROTECTED = 0x00200000;

// Comes in a WM_NOTIFY before protected text is changed. Answered with anything but 0, it stays as it is.
// What the owner changes meanwhile, the selection too, counts for the change, and both are undone together.
constexpr UINT EN_PROTECTED = 0x0704;
struct ENPROTECTED {
  NMHDR nmhdr;
  UINT msg = 0;  // that would change it
  WPARAM wParam = 0;
  LPARAM lParam = 0;
  CHARRANGE chrg;
};

// What a step was that can be undone or done again; 0 when the owner did it or there is none.
enum UNDONAMEID { UID_UNKNOWN, UID_TYPING, UID_DELETE, UID_DRAGDROP, UID_CUT, UID_PASTE };

struct TEXTRANGEW {
  CHARRANGE chrg;
  LPWSTR lpstrText = nullptr;  // with room for the closing 0
};

constexpr UINT WM_CUT = 0x0300;
constexpr UINT WM_COPY = 0x0301;
constexpr UINT WM_PASTE = 0x0302;
constexpr UINT WM_CLEAR = 0x0303;
constexpr UINT EM_CANUNDO = 0x00C6;
constexpr UINT EM_UNDO = 0x00C7;
constexpr UINT EM_EMPTYUNDOBUFFER = 0x00CD;
constexpr UINT EM_EXGETSEL = 0x0434;
constexpr UINT EM_EXLIMITTEXT = 0x0435;
constexpr UINT EM_EXSETSEL = 0x0437;
constexpr UINT EM_GETCHARFORMAT = 0x043A;
constexpr UINT EM_PASTESPECIAL = 0x0440;
constexpr UINT EM_SETCHARFORMAT = 0x0444;
constexpr UINT EM_SETEVENTMASK = 0x0445;
constexpr UINT EM_STREAMIN = 0x0449;
constexpr UINT EM_GETTEXTRANGE = 0x044B;
constexpr UINT EM_REDO = 0x0454;
constexpr UINT EM_GETUNDONAME = 0x0456;
constexpr UINT EM_GETREDONAME = 0x0457;
constexpr UINT EM_SETLANGOPTIONS = 0x0478;
constexpr UINT EM_GETLANGOPTIONS = 0x0479;
