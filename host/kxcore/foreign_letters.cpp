/*
 * Prints a warning with the file's path as users see it, unless its letters were read as
 * Letters::Right.
 */
#include "host/kxcore/foreign_letters.h"

#include "kxcore/print.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/text_encoding.h"

void tellOfForeign(Letters letters, const std::wstring& path) {
  if (letters != Letters::Right)
    kxutPrintf(L"Some letters are wrong: %s is in another country's encoding. Save it as UTF-8 there.\n",
               Machine::current().files.shown(path));
}
