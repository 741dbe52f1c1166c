#pragma once

#include "win/messages.h"

// The hooks that see each message of the application before its window does. One that answers true has
// consumed it. A hook may remove itself.
class CVrMessageFilters {
 public:
  using Hook = bool (*)(MSG* message);

  virtual ~CVrMessageFilters();
  virtual void add(Hook hook) = 0;
  virtual void remove(Hook hook) = 0;
};

class CVrMainWindow {
 public:
  virtual ~CVrMainWindow();
  // Whether the drawing has the whole screen for itself.
  virtual bool isCleanScreen() const = 0;
  virtual void setCleanScreen(bool clean) = 0;
};
