#pragma once

#include "text/model/location.h"

class InplaceSession;

// Holds the selection at its characters while the text changes, and shows the change once, at the end.
class InplaceUndoScope {
 public:
  enum Keeps {
    FromStart,  // the text before the selection stays as it is
    FromEnd,    // the text behind it does
    Around      // the text around it does, and the selection grows and shrinks with what is in it
  };

  explicit InplaceUndoScope(InplaceSession& session, Keeps keeps, bool syncAttributes = false);
  ~InplaceUndoScope();
  InplaceUndoScope(const InplaceUndoScope&) = delete;
  InplaceUndoScope& operator=(const InplaceUndoScope&) = delete;

  // The text was drawn already, and only the observers are to be told.
  void setQuicklyRedrawn() { shown_ = Shown::Text; }
  // Another change follows before anybody sees this one.
  void setUnseen() { shown_ = Shown::Nothing; }
  // So many characters were removed behind the selection.
  void removedBehind(int characters);

 private:
  struct Place {
    TextSide side;
    int characters;
  };
  Place placeOf(const TextEditorLocation& location, TextSide side) const;
  TextEditorLocation locationOf(const Place& place) const;

  InplaceSession& session_;
  const Keeps keeps_;
  const bool syncAttributes_;
  const bool wasSuspended_;
  enum class Shown { Nothing, Text, Everything };
  Shown shown_ = Shown::Everything;
  Place anchor_;
  Place active_;
};
