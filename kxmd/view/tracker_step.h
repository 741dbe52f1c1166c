#pragma once

#include "kxbase/error.h"

// Does what a tracker does for one message. A step that leads out of the range of pixels is dropped: nobody
// above the window's messages would catch its error.
template <typename Step>
void trackerStep(Step step) {
  try {
    step();
  } catch (const KxError&) {
  }
}
