/*
 * Cuts labels out of option messages and joins them into a prompt.
 */
#include "text/commands/option_labels.h"

#include "access/local_message.h"

KxString optionLabel(std::uint32_t stringId, const wchar_t* defaultText) {
  const KxString option = messageText(stringId, defaultText);
  const std::wstring_view all = option.view();
  // The first comma ends the label, or else the first " _"; a message with neither gives an empty
  // label.
  const std::size_t comma = all.find(L','), end = comma == all.npos ? all.find(L" _") : comma;
  return end == all.npos ? KxString() : KxString(all.substr(0, end));
}

KxString optionPrompt(const KxString& question, const KxArray<KxString>& labels, const KxString& shown) {
  std::wstring options;
  for (const KxString& label : labels) options += (options.empty() ? L"" : L"/") + std::wstring(label.view());
  return text::format(L"%s [%s] <%s>:", question, options, shown);
}
