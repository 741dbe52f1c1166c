#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "kxbase/string.h"

class KxDbField;

// What stands in codes for something else: %<, a backslash, a keyword, a blank, a number and >%.
enum class CodePlaceholder {
  ObjectId,      // an object
  FieldAddress,  // a field within the one that is edited; never in a drawing
  FieldIndex     // a child of a field in a drawing
};

KxString placeholderText(CodePlaceholder kind, std::uint64_t number);
// Of the field while it is edited.
KxString placeholderOf(const KxDbField* field);

// Puts another text in the place of each placeholder of a kind. Without one the placeholder stays.
template <typename Replacement>  // std::optional<KxString>(std::uint64_t number)
KxString replacePlaceholders(const KxString& code, CodePlaceholder kind, Replacement replacement);

// A code as it stands within a text, and back.
KxString embeddedCode(const KxString& code);
KxString bareCode(const KxString& embedded);

// What a code asks its evaluator for, with the format.
KxString requestIn(const KxString& code);
// A request for what an object says about itself.
KxString objectPropertyRequest(std::uint64_t object, const KxString& property);

// Between double quotes in a code.
KxString escapeQuotes(const KxString& text);
KxString unescapeQuotes(const KxString& text);

// The address of a hyperlink within its code, where "##" ends it.
KxString escapeAddress(const KxString& address);
KxString unescapeAddress(const KxString& address);

// " \f " and the format between double quotes; nothing for an empty format.
KxString formatClause(const KxString& format);

// On which occasions the host works a field with this code out by itself.
int evaluationOptionFor(const KxString& code);

struct FoundPlaceholder {
  std::size_t start;
  std::size_t end;
  std::uint64_t number;
};
// In their order; what isn't whole is none.
std::vector<FoundPlaceholder> findPlaceholders(std::wstring_view code, CodePlaceholder kind);

template <typename Replacement>
KxString replacePlaceholders(const KxString& code, CodePlaceholder kind, Replacement replacement) {
  std::wstring text;
  std::size_t done = 0;
  for (const FoundPlaceholder& found : findPlaceholders(code.view(), kind)) {
    const std::optional<KxString> other = replacement(found.number);
    if (!other) continue;
    text += code.view().substr(done, found.start - done);
    text += other->view();
    done = found.end;
  }
  text += code.view().substr(done);
  return text;
}
