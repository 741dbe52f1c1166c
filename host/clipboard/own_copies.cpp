/*
 * Keeps two flags with the clipboard: that a copying command was about to run, and that a paste
 * was refused.
 */
#include "host/clipboard/own_copies.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "host/kxcore/complain.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/machine.h"

void noteCopying(std::wstring_view command) {
  constexpr std::wstring_view kCopying[] = {L"COPYCLIP", L"COPYBASE", L"COPYLINK", L"CUTCLIP"};
  // The name must match exactly, in capitals.
  if (std::find(std::begin(kCopying), std::end(kCopying), command) != std::end(kCopying))
    Machine::current().clipboard.hasCopied = true;
}

void tellOfOthersCopy() {
  // Reading the flag clears it, so several refusals before a call give one message.
  if (std::exchange(Machine::current().clipboard.hasRefused, false))
    kxutComplain(
        L"What is on the clipboard was copied by another session. Lines of a file or a pipe that copy "
        L"something paste only that.\n");
}
