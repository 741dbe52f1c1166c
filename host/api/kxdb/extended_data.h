#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"

// The group code tells which of the values counts.
struct KxDbXDataItem {
  static constexpr int kText = 1000, kReal = 1040, kInteger = 1070, kLongInteger = 1071;

  int code = 0;
  double real = 0;
  KxString text = {};
  int integer = 0;

  friend bool operator==(const KxDbXDataItem&, const KxDbXDataItem&) = default;
};

// What an application has left with an object.
struct KxDbXData {
  KxDbHardPointerId application;
  KxArray<KxDbXDataItem> items = KxArray<KxDbXDataItem>();

  friend bool operator==(const KxDbXData&, const KxDbXData&) = default;
};
