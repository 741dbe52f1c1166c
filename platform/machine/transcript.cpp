/*
 * Collects what the user is shown and tells the listeners about it, in the order in which it
 * comes. Entries held back from the command line are neither kept nor counted.
 */
#include "platform/machine/transcript.h"

bool isOnCommandLine(Channel channel) {
  return channel == Channel::Print || channel == Channel::Prompt || channel == Channel::Typed ||
         channel == Channel::Script;
}

void Transcript::show(Channel channel, std::wstring_view text) {
  if (isOnCommandLine(channel) && withoutCommandLine) return;
  // Listeners get this local copy, which stays valid if one of them shows more and the list grows
  // or is cleared.
  const Entry entry{channel, std::wstring(text)};
  if (!keepsAll) entries_.clear();
  entries_.push_back(entry);
  ++count_;
  for (const auto& listener : listeners) listener(entry);
}

void Transcript::endLine() {
  if (!entries_.empty() && !entries_.back().text.ends_with(L'\n')) show(Channel::Print, L"\n");
}

std::wstring Transcript::text() const {
  std::wstring all;
  for (const Entry& entry : entries_) all += entry.text;
  return all;
}

std::wstring Transcript::text(Channel channel) const {
  std::wstring all;
  for (const Entry& entry : entries_)
    if (entry.channel == channel) all += entry.text;
  return all;
}
