#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "win/gdi.h"

struct GifFrame {
  std::string_view part;  // of the file
  SIZE size;
  POINT offset;
  int delay = -1;  // in hundredths of a second; below 0 when the file doesn't say
  int disposal = 0;
};

struct GifFile {
  SIZE size;
  COLORREF background = RGB(255, 255, 255);
  std::string_view header;  // that all frames share
  std::vector<GifFrame> frames;

  // The frame as a GIF of its own.
  std::string fileOf(const GifFrame& frame) const;
};

// The parts lie in the given file. Answers false for a file that has no frame. Damage behind the first one
// only ends the list.
bool readGif(std::string_view file, GifFile& gif);
