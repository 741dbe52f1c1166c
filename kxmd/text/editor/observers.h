/*
 * Declares the link between an edit and the windows that show its state. The edit reports a set of
 * change bits through InplaceObservers, which hands the same set to each InplaceObserver; that one
 * picks the bits it cares about.
 */
#pragma once

#include <vector>

#include "win/types.h"

// What an edit has changed, for those who show it.
enum InplaceChange : unsigned {
  // Each kind of change has a bit of its own, so that one call can report several joined by |.
  kTextStyleChanged = 0x1,
  kFontChanged = 0x2,
  kTextHeightChanged = 0x4,
  kBoldChanged = 0x8,
  kItalicChanged = 0x10,
  kUnderlineChanged = 0x20,
  kOverlineChanged = 0x40,
  kUndoChanged = 0x80,
  kRedoChanged = 0x100,
  kStackChanged = 0x200,
  kColorChanged = 0x400,
  kRulerShownChanged = 0x800,
  kAlignmentChanged = 0x1000,
  kUpperCaseChanged = 0x2000,
  kLowerCaseChanged = 0x4000,
  kObliqueChanged = 0x8000,
  kTrackingChanged = 0x10000,
  kWidthFactorChanged = 0x20000,
  kStrikethroughChanged = 0x40000,
  kColumnsChanged = 0x80000,
  kAnnotativeChanged = 0x100000,
  kFormatCopyChanged = 0x200000,
  kSuperscriptChanged = 0x400000,
  kSubscriptChanged = 0x800000,
  kListChanged = 0x1000000,
  kOptionsRowChanged = 0x2000000,
  kPanelShownChanged = 0x4000000,
  kSpellingChanged = 0x8000000,
  kDisplayModeChanged = 0x10000000,
  kEverythingChanged = 0xFFFFFFFF
};

// Shows the state of an edit in windows of its own.
class InplaceObserver {
 public:
  virtual void update(unsigned changes) = 0;
  virtual void enable(bool on) = 0;
  virtual bool ownsWindow(HWND window) = 0;
  virtual void afterCharInput() = 0;

 protected:
  // Protected, so nobody can delete an observer through this interface.
  ~InplaceObserver() = default;
};

// The observers of one edit, none of them twice.
class InplaceObservers {
 public:
  void add(InplaceObserver& observer);
  void remove(InplaceObserver& observer) { std::erase(observers_, &observer); }

  void update(unsigned changes) const;
  void enable(bool on) const;
  bool ownsWindow(HWND window) const;
  void afterCharInput() const;

 private:
  // These pointers are not owned: an observer has to be removed before it is destroyed.
  std::vector<InplaceObserver*> observers_;
};
