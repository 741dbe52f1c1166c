#pragma once

#include "kxbase/string.h"

class InplaceSession;

// Yes or no, with a check box for those who don't want to be asked again.
struct InplaceQuestion {
  KxString title;
  KxString instruction;
  KxString checkText;
  bool checkMeansYes = false;  // the check box leaves no other answer
};

// Whether the user says yes. Then he also decides whether he is asked the next time.
bool isConfirmed(InplaceSession& session, const InplaceQuestion& question, bool& isAsked);
