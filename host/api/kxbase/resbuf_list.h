#pragma once

#include "kxbase/resbuf.h"
#include "kxbase/string.h"

inline void kxutSetRb(KxResBuf& item, const wchar_t* value) { item.text = kxutNewString(value); }
inline void kxutSetRb(KxResBuf& item, int value) { item.integer = value; }
inline void kxutSetRb(KxResBuf& item, double value) { item.real = value; }
inline void kxutSetRb(KxResBuf& item, const KxGePoint3d& value) { item.point = value; }
inline void kxutSetRb(KxResBuf& item, const KxGdsName& value) { item.name = value; }

// A chain of values, each behind its type. It belongs to the caller.
template <typename Value, typename... Rest>
KxResBuf* kxutBuildList(int type, const Value& value, const Rest&... rest) {
  KxResBuf* item = kxutNewRb(type);
  kxutSetRb(*item, value);
  if constexpr (sizeof...(rest) > 0) item->next = kxutBuildList(rest...);
  return item;
}
