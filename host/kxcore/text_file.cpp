/*
 * Reads a whole file and decodes its bytes into text, reporting the letters that decoding set
 * apart.
 */
#include "kxcore/text_file.h"

#include "host/kxcore/foreign_letters.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/text_encoding.h"

bool kxutReadText(const wchar_t* path, KxString& text) {
  std::string bytes;
  // On failure the caller's text keeps its earlier value.
  if (Machine::current().files.read(path, bytes) != FileStatus::Ok) return false;
  const DecodedText decoded = decodeText(bytes);
  text = decoded.text;
  tellOfForeign(decoded.letters, path);
  return true;
}
