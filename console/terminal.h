#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The line editor of a person at a terminal, with a history that lasts.
class Terminal {
 public:
  enum class Ending { Enter, Cancel, EndKey, Gone };  // Esc or Ctrl+C; Ctrl+D on an empty line; nobody there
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
  Line read(std::wstring prompt, const Completions& completions);

 private:
  class Editor;
  std::unique_ptr<Editor> editor_;
};
