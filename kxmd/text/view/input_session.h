#pragma once

#include "win/accelerators.h"
#include "win/input_method.h"
#include "win/messages.h"

class InplaceSession;
class KxApDocument;

// While it lives, what the user types and does with the mouse goes to the edit.
class InplaceInputSession {
 public:
  explicit InplaceInputSession(InplaceSession& session);
  ~InplaceInputSession();
  InplaceInputSession(const InplaceInputSession&) = delete;
  InplaceInputSession& operator=(const InplaceInputSession&) = delete;

 private:
  InplaceSession& session_;
  const int frameMode_;
  HACCEL accelerators_;
  const HKL layout_;
  KxApDocument* inputDocument_ = nullptr;  // kept where the view has input of its own
};

// Posted to the drawing view: the input is over, and what the mouse was doing is.
constexpr UINT kEndInputMessage = 9912;
constexpr UINT kEndMouseMessage = 9913;

// Whether the view waits for the user's input itself while something in it is edited.
bool viewHasOwnInput();
// Whether the host lets an edit begin.
bool isHostDocumentIdle();

// A character for the text that reached another window. False when it stays there.
bool handleInplaceChar(const MSG& message);
