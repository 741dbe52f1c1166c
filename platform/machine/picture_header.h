#pragma once

#include <optional>
#include <string_view>

// What the beginning of a picture's file says.
struct PictureHeader {
  int width;
  int height;
  int dotsPerInch;  // 0 where the file doesn't say
};

// Of a PNG, JPEG, BMP or GIF file; none for anything else.
std::optional<PictureHeader> readPictureHeader(std::string_view file);
