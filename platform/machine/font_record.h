/*
 * Turns a LOGFONTW into a fixed block of bytes and back. The constructor writes five numbers,
 * eight single bytes and the name as 16-bit units, and read() takes them in that same order, so a
 * change to one must be made to the other. The name is converted on the way because wchar_t
 * needn't have 16 bits.
 */
#pragma once

#include <algorithm>
#include <array>

#include "platform/machine/metafiles.h"
#include "strings/utf16.h"

// A font as pictures hold it, with its name in 16-bit characters.
struct FontRecord {
  // Five numbers of 4 bytes, eight bytes and 32 units of 2 bytes: 20 + 8 + 64 = 92.
  static constexpr std::size_t kSize = 92;

  explicit FontRecord(const LOGFONTW& font) {
    RecordWriter writer;
    writer.put(font.lfHeight, font.lfWidth, font.lfEscapement, font.lfOrientation, font.lfWeight,
               font.lfItalic, font.lfUnderline, font.lfStrikeOut, font.lfCharSet, font.lfOutPrecision,
               font.lfClipPrecision, font.lfQuality, font.lfPitchAndFamily);
    const std::u16string name = text::toUtf16(font.lfFaceName);
    // Fills all 32 units. The last is zero even for a longer name, which is cut after 31.
    for (std::size_t i = 0; i < kName; ++i) writer.put(i < name.size() && i + 1 < kName ? name[i] : u'\0');
    std::copy(writer.bytes.begin(), writer.bytes.end(), bytes.begin());
  }

  static LOGFONTW read(const RecordReader& record, std::size_t place) {
    LOGFONTW font;
    LONG* const numbers[] = {&font.lfHeight, &font.lfWidth, &font.lfEscapement, &font.lfOrientation,
                             &font.lfWeight};
    for (LONG* number : numbers) *number = record.at(place), place += sizeof(LONG);
    BYTE* const looks[] = {&font.lfItalic,  &font.lfUnderline,     &font.lfStrikeOut,
                           &font.lfCharSet, &font.lfOutPrecision,  &font.lfClipPrecision,
                           &font.lfQuality, &font.lfPitchAndFamily};
    for (BYTE* look : looks) *look = record.at<BYTE>(place++);
    std::u16string name;
    for (std::size_t i = 0; i + 1 < kName; ++i, place += 2) name += record.at<char16_t>(place);
    // Without a zero, find() gives npos and all 31 units count as the name.
    const std::wstring face = text::fromUtf16(name.substr(0, name.find(u'\0')));
    std::copy_n(face.begin(), std::min(face.size(), kName - 1), font.lfFaceName);
    return font;
  }

  std::array<BYTE, kSize> bytes{};

 private:
  static constexpr std::size_t kName = 32;
};
