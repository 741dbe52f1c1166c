/*
 * Writes contents to a temporary file, runs the user's program on it, waits for its end and reads
 * the file back. Only when the bytes differ from those written are they decoded, given paragraph
 * breaks and stored in the text or dimension. A failure on the way gives none, and the callers
 * then leave the object as it is. The encoding is read once for each run, so that writing and
 * reading agree on it.
 */
#include "text/editor/external_editor.h"

#include <cstdio>

#include "access/temporary_file.h"
#include "access/variables.h"
#include "kxcore/text_file.h"
#include "kxdb/dimension.h"
#include "kxdb/mtext.h"
#include "strings/utf16.h"
#include "text/editor/dimension_contents.h"
#include "text/editor/edited_object.h"
#include "text/editor/visible_text.h"
#include "text/model/contents_text.h"
#include "text/model/mtext_copy.h"
#include "win/file_stream.h"
#include "win/process.h"
#include "win/threads.h"

namespace {

constexpr int kAnsi = 1;  // the encoding; all others are UTF-16

// An empty file gives an empty string, so none is left to mean that the file couldn't be opened or
// read to its end.
std::optional<std::string> bytesOf(const KxString& path) {
  std::FILE* file = _wfopen(path, L"rb");
  if (!file) return {};
  std::string bytes;
  char part[4096];
  while (const std::size_t count = std::fread(part, 1, sizeof part, file)) bytes.append(part, count);
  const bool isRead = !std::ferror(file);
  std::fclose(file);
  return isRead ? std::optional(bytes) : std::nullopt;
}

// What the code page lacks is written as a code of the contents.
std::string asAnsi(std::wstring_view contents) {
  std::string bytes;
  for (const wchar_t& c : contents) {
    const std::wstring_view character(&c, 1);
    const std::string own = text::toAnsi(character);
    // A character is in the code page only if it comes back the same from there; ASCII needs no
    // test. One beyond 16 bits takes two codes: U+1F600 becomes \U+D83D\U+DE00.
    if (c < 0x80 || text::fromAnsi(own) == character)
      bytes += own;
    else
      for (const char16_t unit : text::toUtf16(character))
        bytes += text::toUtf8(text::format(L"\\U+%04X", static_cast<unsigned>(unit)));
  }
  return bytes;
}

std::string asUtf16(std::wstring_view contents) {
  // The mark for little-endian comes first, then each unit with its low byte ahead: U+4E2D is
  // written as 2D 4E.
  std::string bytes = "\xFF\xFE";
  for (const char16_t unit : text::toUtf16(contents))
    bytes += {static_cast<char>(unit & 0xFF), static_cast<char>(unit >> 8)};
  return bytes;
}

// Without a mark, text in the code page could be taken for another encoding.
std::optional<KxString> decoded(const KxString& path, std::string_view bytes, int encoding) {
  const bool hasMark =
      bytes.starts_with("\xFF\xFE") || bytes.starts_with("\xFE\xFF") || bytes.starts_with("\xEF\xBB\xBF");
  // The program may have saved the file with a mark although it was written in the code page. The
  // mark then wins, and the file is read like the others.
  if (encoding == kAnsi && !hasMark) {
    KxString contents = text::fromAnsi(bytes);
    foldUnicodeEscapesInString(contents);
    return contents;
  }
  KxString contents;
  return kxutReadText(path, contents) ? std::optional(contents) : std::nullopt;
}

// Editors end the last line too. All other ends are breaks between paragraphs.
KxString withParagraphs(const KxString& typed) {
  std::wstring contents;
  std::wstring_view rest = typed.view();
  for (const std::wstring_view end : {L"\n", L"\r"})
    if (rest.ends_with(end)) {
      // Only one line end is taken off, so that an empty last paragraph survives: "a\r\n\r\n"
      // becomes "a\r\n" here and "a\P" below.
      rest.remove_suffix(1);
      if (end == L"\n" && rest.ends_with(L'\r')) rest.remove_suffix(1);
      break;
    }
  for (; !rest.empty(); rest.remove_prefix(1)) {
    // Dropping the CR leaves the LF to make the break, so that the pair gives one \P and not two.
    if (rest.starts_with(L"\r\n")) rest.remove_prefix(1);
    if (rest[0] == L'\r' || rest[0] == L'\n')
      contents += L"\\P";
    else
      contents += rest[0];
  }
  return contents;
}

KxString quoted(const KxString& path) { return L"\"" + std::wstring(path.view()) + L"\""; }
bool hasBlank(const KxString& text) { return text.find(L" ") >= 0; }

// A program whose path has blanks needs quotes. Otherwise what follows a blank may be arguments.
KxString commandLine(const KxString& command, const KxString& path) {
  std::FILE* program = hasBlank(command) ? _wfopen(command, L"rb") : nullptr;
  if (program) std::fclose(program);
  return (program ? quoted(command) : command) + L" " + (hasBlank(path) ? quoted(path) : path).view();
}

bool runToItsEnd(const KxString& command) {
  // CreateProcessW may write into the command line that it gets, so it needs a buffer of its own
  // and not the string of the caller.
  std::wstring line(command.view());
  STARTUPINFOW start;
  PROCESS_INFORMATION process;
  if (!CreateProcessW(nullptr, line.data(), nullptr, nullptr, TRUE, CREATE_DEFAULT_ERROR_MODE, nullptr,
                      nullptr, &start, &process))
    return false;
  WaitForSingleObject(process.hProcess, INFINITE);
  CloseHandle(process.hProcess);
  CloseHandle(process.hThread);
  return true;
}

// None when nothing was changed, or could be.
std::optional<KxString> editedOutside(const KxString& command, const KxString& contents) {
  const int encoding = integerVariable(L"MTEXTEDENCODINGTYPE").value_or(0);
  const std::string written = encoding == kAnsi ? asAnsi(contents.view()) : asUtf16(contents.view());
  const TemporaryFile file(L"kxm", written);
  if (file.path().isEmpty() || !runToItsEnd(commandLine(command, file.path()))) return {};
  const std::optional<std::string> changed = bytesOf(file.path());
  // The bytes are compared before they are decoded. Saving without a change therefore counts as
  // nothing typed, and the object isn't written again.
  if (!changed || *changed == written) return {};
  const std::optional<KxString> typed = decoded(file.path(), *changed, encoding);
  return typed ? std::optional(withParagraphs(*typed)) : std::nullopt;
}

// Breaks at the start, of two characters each, are taken off first, so that they don't pass for
// text in front of mere format codes.
bool hasText(std::wstring_view contents) {
  while (contents.starts_with(KxDbMText::paragraphBreak)) contents.remove_prefix(2);
  return !isOnlyFormatCodes(contents);
}

}  // namespace

std::optional<KxString> externalEditor() {
  const std::optional<KxString> command = textVariable(L"MTEXTED");
  // A variable that is missing or empty means editing in place, just like the two names, whose
  // case doesn't matter.
  const bool isInternal = !command || command->isEmpty() || command->compareNoCase(L"Internal") == 0 ||
                          command->compareNoCase(L"OldEditor") == 0;
  return isInternal ? std::nullopt : command;
}

void runExternalEditor(const KxString& command, KxDbMText& text, bool mayBeEmpty) {
  const auto typed = editedOutside(command, rawContents(text));
  if (!typed) return;
  // This comes before anything is written, so a text that may not be empty still has its old
  // contents when the user is told.
  if (!mayBeEmpty && !hasText(typed->view())) return tellOfKeptWords();
  setMTextContentsWithFields(text, *typed);
}

void runExternalEditor(const KxString& command, KxDbDimension& dimension) {
  if (const auto typed = editedOutside(command, dimensionContents(dimension)))
    setDimensionContents(dimension, takeContents(dimension, *typed));
}
