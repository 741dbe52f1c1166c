#pragma once

#include <vector>

#include "platform/ole/item_record.h"
#include "win/guid.h"

// The classes of objects that this computer can make.
struct ObjectClass {
  GUID id;
  const wchar_t* name;
};

inline const std::vector<ObjectClass>& objectClasses() {
  static const std::vector<ObjectClass> classes = {
      {{0x5D0C37E1, 0x2B8A, 0x4F6E, {0x91, 0x4C, 0x6A, 0x07, 0xD3, 0xE8, 0x22, 0xB5}}, kTextClass}};
  return classes;
}
