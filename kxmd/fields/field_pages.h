#pragma once

#include <memory>

#include "fields/field_page.h"

// How the dialog for fields gets a page.
struct FieldPageMaker {
  unsigned pageKind;
  UINT templateId;
  bool isNarrow;  // takes half of the frame
  std::unique_ptr<FieldPage> (*make)(CVrFdUiFieldDialog& dialog);
};

// Null for a kind that has no page.
const FieldPageMaker* fieldPageMaker(unsigned pageKind);
