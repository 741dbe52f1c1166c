#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

enum class Channel { Print, Prompt, Typed, Script, Alert, MessageBox, Dialog, Window };

bool isOnCommandLine(Channel channel);

// Stands on the command line where the user has given up.
constexpr const wchar_t* kCancelled = L"*Cancel*\n";

// Everything that is shown to the user, in order.
class Transcript {
 public:
  struct Entry {
    Channel channel;
    std::wstring text;
  };

  // Otherwise only the last entry, which may have to be ended.
  bool keepsAll = true;
  // While nothing that goes over the command line is shown.
  bool withoutCommandLine = false;

  void show(Channel channel, std::wstring_view text);
  // Ends the line that was begun last.
  void endLine();

  const std::vector<Entry>& entries() const { return entries_; }
  // How many there were, kept or not.
  std::size_t count() const { return count_; }
  // What was shown, joined; of one channel only when it is given.
  std::wstring text() const;
  std::wstring text(Channel channel) const;
  void clear() { entries_.clear(); }

  // See each entry as it is shown.
  std::vector<std::function<void(const Entry&)>> listeners;

 private:
  std::vector<Entry> entries_;
  std::size_t count_ = 0;
};
