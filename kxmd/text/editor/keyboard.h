#pragma once

#include "kxbase/string.h"

class InplaceSession;

// What keys and characters do to the edited text. The handlers answer whether the key is done with.
class InplaceKeyboard {
 public:
  explicit InplaceKeyboard(InplaceSession& session) : session_(session) {}

  bool onKeyDown(int key);
  // Of the Alt key, which ends a character's code typed on the numeric pad.
  bool onKeyUp();
  // Typed text, which may overwrite some and may become a stack.
  void insertText(const KxString& text, bool isSymbol = false);
  void insertTextAtCaret(const KxString& text, bool isSymbol);

  bool isOverwriting() const { return overwrite_; }

 private:
  InplaceSession& session_;
  KxString altCodeDigits_;
  bool overwrite_ = false;
};
