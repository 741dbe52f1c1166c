#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The line editor of a person at a terminal, with a history that lasts.
class Terminal {
 public:
  enum class Ending {
    Enter,
    Letters,  // Ctrl+D behind letters, for a text that takes them without Enter
    Cancel,   // Esc or Ctrl+C
    EndKey,   // Ctrl+D on an empty line
    Key,      // another one there, which the text has the name of
    Gone      // nobody is there any more
  };
  struct Line {
    Ending ending = Ending::Gone;
    std::wstring text = {};
  };
  // Whole lines that begin like the one typed so far.
  using Completions = std::function<std::vector<std::wstring>(std::wstring_view begun)>;

  Terminal();
  ~Terminal();
  Terminal(const Terminal&) = delete;
  Terminal& operator=(const Terminal&) = delete;

  void useHistory(std::string file);
  // With "takesKeys" a key that types nothing ends an empty line, for whoever wants to use it.
  Line read(std::wstring prompt, const Completions& completions, bool takesKeys);

 private:
  class Editor;
  std::unique_ptr<Editor> editor_;
};
