#pragma once

#include <cstdint>

// What the clipboard says of copied objects, for programs of this kind. The drawing that holds them is a
// file.
struct ClipboardDrawingRecord {
  char16_t path[520] = {};  // up to a 0
  char16_t version[8] = u"R15";
  double basePoint[3] = {};
  std::uint64_t reserved[2] = {};
  std::uint64_t sourceView = 0;  // of the program that copied them, which alone knows it
  std::uint32_t threadId = 0;
  std::uint32_t reservedToo[3] = {};
};
static_assert(sizeof(ClipboardDrawingRecord) == 1120);

// Newer programs look for the first one.
constexpr const wchar_t* kClipboardDrawingFormats[] = {L"AutoCAD.r22", L"AutoCAD.r18"};
