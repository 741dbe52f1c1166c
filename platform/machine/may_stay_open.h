#pragma once

#include "platform/machine/pump.h"

// At the end of a job nobody may be there to answer, nor anything to lose. The next question may stay open
// then.
class MayStayOpen {
 public:
  MayStayOpen(Pump& pump, bool may) : pump_(pump) { pump_.mayStayOpen = may; }
  ~MayStayOpen() { pump_.mayStayOpen = false; }
  MayStayOpen(const MayStayOpen&) = delete;
  MayStayOpen& operator=(const MayStayOpen&) = delete;

  // Whether it may, and nothing was answered yet.
  bool isUnanswered() const { return pump_.mayStayOpen; }

 private:
  Pump& pump_;
};
