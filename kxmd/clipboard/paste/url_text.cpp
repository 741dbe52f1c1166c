/*
 * Decodes the two ways in which web pages write special characters in file names. Both walk the
 * text once from left to right and leave what they don't recognise, so a decoded character is
 * never decoded again.
 */
#include <algorithm>

#include "clipboard/paste/sheet_link.h"
#include "kxbase/string.h"
#include "strings/hex.h"

// Names of files as web pages have them.

namespace {

// Each name ends with its semicolon, so none is the beginning of another and their order doesn't
// matter.
constexpr struct {
  std::wstring_view name;
  wchar_t character;
} kEntities[] = {{L"&nbsp;", 0xA0},   {L"&excl;", L'!'},   {L"&quot;", L'"'},   {L"&num;", L'#'},
                 {L"&percnt;", L'%'}, {L"&amp;", L'&'},    {L"&apos;", L'\''},  {L"&lpar;", L'('},
                 {L"&rpar;", L')'},   {L"&ast;", L'*'},    {L"&plus;", L'+'},   {L"&comma;", L','},
                 {L"&hyphen;", L'-'}, {L"&period;", L'.'}, {L"&sol;", L'/'},    {L"&colon;", L':'},
                 {L"&semi;", L';'},   {L"&lt;", L'<'},     {L"&equals;", L'='}, {L"&gt;", L'>'},
                 {L"&quest;", L'?'},  {L"&commat;", L'@'}, {L"&lsqb;", L'['},   {L"&rsqb;", L']'},
                 {L"&bsol;", L'\\'},  {L"&circ;", L'^'},   {L"&lowbar;", L'_'}, {L"&lcub;", L'{'},
                 {L"&rcub;", L'}'},   {L"&verbar;", L'|'}, {L"&tilde;", L'~'}};

}  // namespace

KxString decodeHtmlEntities(const KxString& text) {
  std::wstring decoded;
  for (std::wstring_view rest = text.view(); !rest.empty();) {
    const auto* entity = std::find_if(std::begin(kEntities), std::end(kEntities),
                                      [&](const auto& known) { return rest.starts_with(known.name); });
    const bool isEntity = entity != std::end(kEntities);
    decoded += isEntity ? entity->character : rest[0];
    // The whole entity is skipped, so "&amp;lt;" becomes "&lt;" and not "<".
    rest.remove_prefix(isEntity ? entity->name.size() : 1);
  }
  return decoded;
}

KxString percentDecode(const KxString& text) {
  // An escape stands for a byte and not for a character: "%C3%A9" is two bytes that make one "é".
  // So the bytes are collected first and read as UTF-8 at the end.
  const std::string bytes = text::toUtf8(text.view());
  std::string decoded;
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    if (bytes[i] != '%') {
      decoded += bytes[i];
      continue;
    }
    // At the end there is no room for an escape.
    if (i + 2 >= bytes.size()) continue;
    const auto escaped = text::fromHex(std::string_view(bytes).substr(i + 1, 2));
    // Without two hex digits the % stays and what follows is read as usual, so "%zz" is unchanged.
    decoded += escaped.value_or("%");
    if (escaped) i += 2;
  }
  return text::fromUtf8(decoded);
}
