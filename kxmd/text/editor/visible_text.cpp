/*
 * Reads a text's raw contents, from its TEXT field if it has one and otherwise from the MText, and
 * tests whether contents are format codes alone.
 */
#include "text/editor/visible_text.h"

#include "kxdb/field.h"
#include "kxdb/mtext.h"

KxString rawContents(const KxDbEntity& text) {
  KxDbObjectId id;
  text.getField(L"TEXT", id);
  if (const KxDbObjectPointer<KxDbField> field(id); field) return kxdbGetTextFieldRawCode(field.get());
  const auto* mtext = dynamic_cast<const KxDbMText*>(&text);
  return mtext ? mtext->contents() : KxString();
}

bool isOnlyFormatCodes(std::wstring_view contents) {
  constexpr std::wstring_view kLetters = L"pOoLlQTWFfHCSA";
  // Cuts from a backslash through the next semicolon: \fArial;\H2; ends up empty and gives true,
  // \H2;a keeps the a and gives false.
  while (contents.size() > 1 && contents[0] == L'\\' && kLetters.find(contents[1]) != kLetters.npos) {
    const std::size_t end = contents.find(L';');
    if (end == std::wstring_view::npos) return true;
    contents.remove_prefix(end + 1);
  }
  return contents.empty();
}
