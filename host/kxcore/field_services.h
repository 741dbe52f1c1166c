/*
 * Declares the host's field services, whose one task is preparing previews.
 */
#pragma once

#include "kxcore/field_services.h"

class FieldServices : public KxEdFieldServices {
 public:
  void prepareForPreview(KxDbField* field) override;
};
