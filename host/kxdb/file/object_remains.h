#pragma once

#include <string_view>

#include "host/kxdb/file/drawing_text.h"

// None for a name that no object can have.
const KxRxClass* objectClassNamed(const std::wstring& name);

// An object of a damaged text, as far as that proves what it was. What can't be read is never guessed.
struct ObjectRemains {
  enum class State {
    Sound,
    Reset,  // some values couldn't be read, and are those of a new object
    Part    // there is more that couldn't, from one place on
  };

  explicit ObjectRemains(std::string_view part);

  KxDbHandle handle = 0;  // null when it can't be read
  StoredDrawing::Object object;
  State state = State::Part;
};
