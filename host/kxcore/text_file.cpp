#include "kxcore/text_file.h"

#include "kxcore/print.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/text_encoding.h"

bool kxutReadText(const wchar_t* path, KxString& text) {
  std::string bytes;
  if (Machine::current().files.read(path, bytes) != FileStatus::Ok) return false;
  const DecodedText decoded = decodeText(bytes);
  text = decoded.text;
  if (decoded.letters != Letters::Right)
    kxutPrintf(L"Some letters are wrong: %s is in another country's encoding. Save it as UTF-8 there.\n",
               Machine::current().files.shown(path));
  return true;
}
