/*
 * Declares the hatch services that are told of added loops.
 */
#pragma once

#include "kxdb/hatch_services.h"

class HatchServices : public KxDbHatchServices {
 public:
  void onLoopAdded(KxDbHatch& hatch, KxGePoint2d& pair) override;
};
