#pragma once

#include <map>
#include <string>
#include <string_view>

#include "host/kxdb/object_record.h"
#include "kxbase/status.h"

// A drawing as it stands in a file: text, a group code and a value on two lines each. Ids hold handles here.
struct StoredDrawing {
  struct Object {
    std::wstring className;
    ObjectRecord members;
  };

  KxDbHandle header = 0;
  KxDbHandle nextHandle = 1;
  std::map<KxDbHandle, Object> objects;
};

std::string toText(const StoredDrawing& drawing);
// eBadDwgFile for a text that was cut or changed, eFileVersion for one of a later format.
Kstx::ErrorStatus fromText(std::string_view text, StoredDrawing& drawing);

// The objects of a damaged text that can still be read. What they refer to may be missing.
std::map<KxDbHandle, StoredDrawing::Object> readableObjects(std::string_view text);

// Puts the line that proves the text whole behind it.
std::string sealed(std::string text);
