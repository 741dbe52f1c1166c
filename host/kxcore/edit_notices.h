/*
 * Declares the notice taker for the start of reference edits.
 */
#pragma once

#include "kxcore/edit_notices.h"

class ReferenceEditNotices : public KxEdReferenceEditNotices {
 public:
  void beforeReferenceEdit() override;
};
