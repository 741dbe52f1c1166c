#pragma once

#include "afx/dc.h"

// Draws in the font of the user interface for as long as it lives.
class InterfaceFont {
 public:
  explicit InterfaceFont(CDC& context)
      : context_(context), before_(context.SelectObject(GetStockObject(DEFAULT_GUI_FONT))) {}
  ~InterfaceFont() { context_.SelectObject(before_); }
  InterfaceFont(const InterfaceFont&) = delete;
  InterfaceFont& operator=(const InterfaceFont&) = delete;

 private:
  CDC& context_;
  const HGDIOBJ before_;
};
