#include "console/history.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

// The headers of the line editor's library rely on it.
#include <cstdio>

#include <readline/history.h>

#include <cstring>
#include <fstream>
#include <string_view>

#include "strings/characters.h"

namespace {

constexpr int kLength = 1000;  // in lines
constexpr std::string_view kOldHead = "_HiStOrY_V2_";

// Files of an earlier kind have blanks and signs as "\040".
std::string decoded(std::string_view line) {
  std::string text;
  for (std::size_t i = 0; i < line.size(); ++i) {
    const std::string_view code = line.substr(i + 1, 3);
    if (line[i] != '\\') {
      text += line[i];
    } else if (code.size() == 3 && code.find_first_not_of("01234567") == code.npos) {
      text += static_cast<char>(std::stoi(std::string(code), nullptr, 8));
      i += 3;
    } else if (!code.empty()) {
      text += line[++i];
    }
  }
  return text;
}

void renewOldFile(const std::string& path) {
  std::ifstream file(path);
  std::string line, lines;
  if (!std::getline(file, line) || line != kOldHead) return;
  while (std::getline(file, line)) lines += decoded(line) + "\n";
  file.close();
  std::ofstream(path) << lines;
}

}  // namespace

void History::use(const std::string& file) {
  file_ = file;
  renewOldFile(file);
  using_history();
  read_history(file.c_str());
  if (history_length > 2 * kLength) history_truncate_file(file.c_str(), kLength);
  stifle_history(kLength);
}

void History::add(const std::wstring& line) {
  const std::string typed = text::toUtf8(line);
  const HIST_ENTRY* last = history_length > 0 ? history_get(history_base + history_length - 1) : nullptr;
  if (text::trim(line).empty() || (last && typed == last->line)) return;
  add_history(typed.c_str());
  const int file = open(file_.c_str(), O_WRONLY | O_APPEND | O_CREAT, S_IRUSR | S_IWUSR);
  if (file < 0) return;
  // At once, so that no other session's line comes in between. A full disk keeps no history.
  if (write(file, (typed + "\n").data(), typed.size() + 1) < 0) file_.clear();
  close(file);
}
