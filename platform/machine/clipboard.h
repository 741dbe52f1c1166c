#pragma once

#include <map>
#include <string_view>
#include <utility>

#include "platform/machine/shared_clipboard.h"
#include "win/clipboard.h"

// What all applications share: the same contents in several formats.
struct Clipboard {
  bool isOpen = false;
  HWND opener = nullptr;
  HWND owner = nullptr;
  std::map<UINT, HGLOBAL> contents;
  bool hasChanged = false;  // since it was opened
  bool isOffered = false;   // by a program that has yet to leave it to the clipboard
  bool isOwn = false;       // whether this program put the contents there
  bool isTaken = false;     // by another program, which has it open
  bool hasCopied = false;   // whether anything was copied here, or should have been
  bool hasRefused = false;  // whether it has kept to itself what others have copied
  bool hadRefused = false;  // before what the user did last
  SharedClipboard shared;
};

// Gives all that the clipboard has, for whom it may be, as long as this lives.
class WholeClipboard {
 public:
  explicit WholeClipboard(Clipboard& clipboard)
      : clipboard_(clipboard), hasCopied_(std::exchange(clipboard.hasCopied, false)) {}
  ~WholeClipboard() { clipboard_.hasCopied = hasCopied_; }
  WholeClipboard(const WholeClipboard&) = delete;
  WholeClipboard& operator=(const WholeClipboard&) = delete;

 private:
  Clipboard& clipboard_;
  const bool hasCopied_;
};

// Adds a format to what the clipboard holds; it has to be open.
void putOnClipboard(UINT format, std::string_view bytes);

// What a program has put there must be left to the clipboard before it goes.
constexpr const wchar_t* kOfferedData = L"data offered on the clipboard";
