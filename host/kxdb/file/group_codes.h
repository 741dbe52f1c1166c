#pragma once

#include <string_view>

#include "kxdb/object_id.h"

// What stands for what in the text of a drawing.
inline constexpr int kVersion = 2;
inline constexpr std::string_view kDrawing = "DRAWING";
inline constexpr std::string_view kEnd = "END";
inline constexpr std::string_view kStructStart = "{", kStructEnd = "}";

enum GroupCode {
  kStart = 0,
  kText = 1,
  kHandle = 5,
  kX = 10,
  kY = 20,
  kZ = 30,
  kReal = 40,
  kInteger = 90,
  kClass = 100,
  kStruct = 102,
  kLongInteger = 160,
  kFlag = 290,
  kBytes = 310,
  kSoftPointer = 330,
  kHardPointer = 340,
  kSoftOwner = 350,
  kHardOwner = 360,
  kSeal = 999
};

constexpr int codeOf(KxDbReference kind) {
  switch (kind) {
    case KxDbReference::SoftOwner:
      return kSoftOwner;
    case KxDbReference::HardOwner:
      return kHardOwner;
    case KxDbReference::HardPointer:
      return kHardPointer;
    case KxDbReference::SoftPointer:
      return kSoftPointer;
  }
  return kSoftPointer;
}
