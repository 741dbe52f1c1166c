/*
 * Finds the help topics by listing the text files in the help folder, and reads one of them on
 * request. The folder is listed anew at each call, so a file that is added or removed counts at
 * once.
 */
#include "host/kxcore/help_topics.h"

#include <algorithm>

#include "host/host.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

constexpr std::wstring_view kEnding = L".txt";

std::wstring topicFolder() { return Host::current().folder + L"\\help\\"; }

}  // namespace

std::vector<std::wstring> helpTopics() {
  std::vector<std::wstring> topics;
  // The ending is cut off and the rest put in capitals: "plot.txt" has 8 letters, loses 4 and
  // becomes "PLOT".
  for (const Files::Entry& file : Machine::current().files.list(topicFolder()))
    if (file.name.ends_with(kEnding))
      topics.push_back(text::upper(file.name.substr(0, file.name.size() - kEnding.size())));
  return topics;
}

std::optional<std::wstring> helpTopic(std::wstring_view name) {
  std::string contents;
  const std::vector<std::wstring> topics = helpTopics();
  // The name has to be among the listed topics before a path is made of it. Capitals on both sides
  // let "plot" find "PLOT".
  const auto topic = std::find(topics.begin(), topics.end(), text::upper(name));
  // The path is built from the name in capitals, so reading relies on Files finding "plot.txt" as
  // "PLOT.txt". A file that can't be read counts as no topic.
  if (topic == topics.end() || Machine::current().files.read(topicFolder() + *topic + std::wstring(kEnding),
                                                             contents) != FileStatus::Ok)
    return std::nullopt;
  return text::fromUtf8(contents);
}
