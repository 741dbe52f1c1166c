#include "console/terminal.h"

// The headers of the line editor's library rely on it.
#include <cstdio>

#include <langinfo.h>
#include <readline/history.h>
#include <readline/readline.h>

#include <algorithm>
#include <clocale>
#include <cstdlib>
#include <cstring>
#include <utility>
#include <vector>

#include "console/terminal_mode.h"
#include "strings/characters.h"

namespace {

constexpr char kEndKey = 4, kCancel = 7, kEsc = 27;
constexpr const wchar_t* kRedoKey = L"ctrl+y";

// In the line editor the keys do what they do in shells, unless the user has set up others for all programs.
constexpr struct {
  const char* sequence;
  const char* function;
} kKeys[] = {
    {"\\e[A", "previous-history"},
    {"\\e[B", "next-history"},
    {"\\e[C", "forward-char"},
    {"\\e[D", "backward-char"},
    {"\\e[H", "beginning-of-line"},
    {"\\e[F", "end-of-line"},
    {"\\e[3~", "delete-char"},
    {"\\e[5~", "history-search-backward"},
    {"\\e[6~", "history-search-forward"},
    {"\\e[1;5C", "forward-word"},
    {"\\e[1;5D", "backward-word"},
    {"\\e[1;3C", "forward-word"},
    {"\\e[1;3D", "backward-word"},
    {"\\e[3;5~", "kill-word"},
    {"\\C-z", "undo"},
};

std::string pending;  // for the line editor, which asks for a byte at a time
const Wanted* asked = nullptr;

int nextByte(std::FILE*) {
  if (pending.empty()) return kCancel;  // a function that waits for one key more has to do without it
  const auto byte = static_cast<unsigned char>(pending.front());
  pending.erase(0, 1);
  return byte;
}

// An earlier line that is changed keeps its changes while the user looks at others. The library doesn't see
// letters that go on where he had stopped when he was there before.
void keepEarlierLine() {
  const HIST_ENTRY* line = current_history();
  const bool isTakenForSame = line && rl_undo_list && line->data == rl_undo_list;
  if (!isTakenForSame || std::strcmp(line->line, rl_line_buffer) == 0) return;
  free_history_entry(replace_history_entry(where_history(), rl_line_buffer, line->data));
}

void give(std::string_view bytes) {
  keepEarlierLine();
  pending = bytes;
  while (!pending.empty()) rl_callback_read_char();
}

// The library measures texts by the language of the process.
void useUtf8() {
  std::setlocale(LC_CTYPE, "");
  if (std::strcmp(nl_langinfo(CODESET), "UTF-8") == 0) return;
  setenv("LC_ALL", "C.UTF-8", 1);
  std::setlocale(LC_CTYPE, "");
}

char* copied(std::wstring_view text) { return strdup(text::toUtf8(text).c_str()); }

// What all begin with, and then each of them.
char** complete(const char* begun, int, int) {
  rl_attempted_completion_over = 1;
  rl_completion_append_character = '\0';
  if (!asked->completions) return nullptr;
  const std::vector<std::wstring> found = asked->completions(text::fromUtf8(begun));
  if (found.empty()) return nullptr;
  std::wstring_view common = found.front();
  for (const std::wstring& one : found)
    common = common.substr(
        0, static_cast<std::size_t>(
               std::mismatch(common.begin(), common.end(), one.begin(), one.end()).first - common.begin()));
  const std::size_t count = found.size() == 1 ? 0 : found.size();
  auto** matches = static_cast<char**>(std::calloc(count + 2, sizeof(char*)));
  matches[0] = copied(common);
  for (std::size_t i = 0; i < count; ++i) matches[i + 1] = copied(found[i]);
  return matches;
}

void setUpEditor() {
  useUtf8();
  rl_readline_name = "kstx";
  rl_catch_signals = rl_catch_sigwinch = 0;
  rl_prep_term_function = [](int) {};
  rl_deprep_term_function = [] {};
  rl_getc_function = nextByte;
  rl_input_available_hook = [] { return pending.empty() ? 0 : 1; };
  rl_attempted_completion_function = complete;
  rl_completer_word_break_characters = "";
  rl_completer_quote_characters = "";
  rl_completion_query_items = -1;
  rl_initialize();
  rl_tty_set_echoing(1);
  for (const auto& [name, value] : {std::pair("editing-mode", "emacs"),
                                    {"page-completions", "off"},
                                    {"show-all-if-unmodified", "on"},
                                    {"bind-tty-special-chars", "off"}})
    rl_variable_bind(name, value);
  rl_unbind_function_in_map(rl_named_function("quoted-insert"), rl_get_keymap());
  for (const auto& [sequence, function] : kKeys)
    rl_bind_keyseq_if_unbound(sequence, rl_named_function(function));
}

bool takes(const Wanted& wanted, std::wstring_view key) {
  return wanted.isText || (wanted.takesKey && wanted.takesKey(key));
}

bool isSearching() { return RL_ISSTATE(RL_STATE_ISEARCH | RL_STATE_NSEARCH) != 0; }

bool meansSomething(const std::string& sequence) {
  int kind = 0;
  auto* function = rl_function_of_keyseq_len(sequence.c_str(), sequence.size(), nullptr, &kind);
  return kind == ISMACR || (kind == ISFUNC && function);
}

// Of what was pasted, only line breaks and tabs do more than to stand there.
std::wstring withoutControls(std::string_view pasted) {
  std::wstring text;
  wchar_t before = 0;
  for (const wchar_t c : text::fromUtf8(pasted)) {
    const bool isBreak = c == L'\r' || (c == L'\n' && before != L'\r');
    if (isBreak) text += L'\n';
    if ((c >= L' ' && c != 0x7F) || c == L'\t') text += c;
    before = c;
  }
  return text;
}

std::optional<std::wstring> entered;  // the line that Enter has ended

void takeLine(char* line) {
  entered = text::fromUtf8(line ? line : "");
  std::free(line);
  rl_callback_handler_remove();
}

// Pasted lines stand one below the other.
Terminal::Line separated(std::wstring_view lines) {
  Terminal::Line line{Terminal::Ending::Enter, std::wstring(lines.substr(0, lines.find(L'\n')))};
  while (lines.find(L'\n') != lines.npos) {
    lines.remove_prefix(lines.find(L'\n') + 1);
    line.others.emplace_back(lines.substr(0, lines.find(L'\n')));
  }
  return line;
}

std::wstring lineSoFar() { return text::fromUtf8(rl_line_buffer); }

}  // namespace

Terminal::Terminal() {
  setUpEditor();
  terminalMode::begin();
}

Terminal::~Terminal() { terminalMode::end(); }

Terminal::Line Terminal::read(const std::wstring& prompt, const Wanted& wanted) {
  hasTakenBack_ =
      line_ && line_->ending == Ending::Key && (line_->key == L"ctrl+z" || line_->key == kRedoKey);
  line_.reset();
  entered.reset();
  asked = &wanted;
  terminalMode::setStops(!wanted.isText);
  rl_callback_handler_install(text::toUtf8(prompt).c_str(), takeLine);
  if (const auto pasted = std::exchange(pastedBehind_, std::nullopt)) paste(*pasted, wanted.isText);
  while (!line_) {
    use(input_.next(), wanted);
    hasTakenBack_ = false;
    if (entered) line_ = separated(*entered);
  }
  if (line_->ending == Ending::Enter || line_->ending == Ending::Letters) history_.add(line_->text);
  for (const std::wstring& line : line_->others) history_.add(line);
  return *line_;
}

void Terminal::use(const TerminalEvent& event, const Wanted& wanted) {
  switch (event.kind) {
    case TerminalEvent::Letter:
      return useLetter(event.sent, wanted);
    case TerminalEvent::Key:
      return useKey(event, wanted);
    case TerminalEvent::Escape:
      return isSearching() ? give(event.sent) : cancel(wanted);
    case TerminalEvent::Paste:
      return paste(withoutControls(event.sent), wanted.isText);
    case TerminalEvent::Interrupt:
      return cancel(wanted);
    case TerminalEvent::Resized:
      return rl_resize_terminal();
    case TerminalEvent::Returned:
      // Half a value isn't remembered after a while in the shell. Undo gives it back.
      if (!wanted.isCommand() && !wanted.isText && !isSearching()) {
        rl_delete_text(0, rl_end);
        rl_point = 0;
      }
      rl_resize_terminal();
      rl_forced_update_display();
      return;
    case TerminalEvent::Gone:
      return end(Ending::Gone);
  }
}

void Terminal::useLetter(const std::string& sent, const Wanted& wanted) {
  const bool isEmpty = rl_end == 0;
  if (isSearching()) return give(sent);
  if (sent[0] == kCancel) return cancel(wanted);
  if (sent[0] == kEndKey && (isEmpty || takes(wanted, L"ctrl+d")))
    return end(isEmpty ? Ending::EndKey : Ending::Letters);
  if (sent.size() == 1 || sent[0] != kEsc || meansSomething(sent)) give(sent);
}

// Behind letters, Tab, the kinds of Enter and what leads out of a cell belong to a text all the same; other
// keys to the line.
void Terminal::useKey(const TerminalEvent& key, const Wanted& wanted) {
  const bool isEmpty = rl_end == 0 && !isSearching();
  // Otherwise it brings back what was cut from the line.
  const bool isForLine = key.name == kRedoKey && !hasTakenBack_;
  if (isForLine) return give(key.sent);
  if (isEmpty && !key.name.empty() && takes(wanted, key.name)) return end(Ending::Key, key.name);
  const bool isForText = key.name.ends_with(L"tab") || key.name.ends_with(L"enter") ||
                         (wanted.takesKey && wanted.takesKey(key.name));
  if (wanted.isText && isForText) return end(Ending::Letters, key.name);
  // In shells Insert has the next key stand for itself, also Enter.
  if (!key.name.ends_with(L"insert") && meansSomething(key.sent)) give(key.sent);
}

// Letters belong to a text already, which asks whether to keep them.
void Terminal::cancel(const Wanted& wanted) {
  if (wanted.isText && rl_end > 0) return end(Ending::Letters, L"esc");
  end(Ending::Cancel);
}

// Several lines go into a text at once. Elsewhere the user sees them before any of them does something.
void Terminal::paste(std::wstring text, bool isForText) {
  if (isSearching()) give({&kEsc, 1});
  const bool isOneStep = isForText && text.find_first_of(L"\n\t") != text.npos;
  if (isOneStep && rl_end > 0 && rl_point == rl_end) {
    pastedBehind_ = std::move(text);
    return end(Ending::Letters);
  }
  if (!isOneStep) {
    if (text.ends_with(L'\n')) text.pop_back();
    std::replace(text.begin(), text.end(), L'\t', L' ');
  }
  rl_begin_undo_group();
  rl_insert_text(text::toUtf8(text).c_str());
  rl_end_undo_group();
  if (isOneStep) return end(Ending::Paste);
  rl_redisplay();
}

void Terminal::end(Ending ending, std::wstring key) {
  if (isSearching()) rl_callback_sigcleanup();
  line_ = {ending, lineSoFar(), std::move(key)};
  if (ending == Ending::Key) {
    rl_clear_visible_line();  // the prompt comes again
  } else {
    if (ending == Ending::Paste) rl_replace_line("", 0);
    rl_point = rl_end;
    rl_redisplay();
    std::fputs("\n", rl_outstream);
  }
  rl_free_line_state();
  rl_callback_handler_remove();
  std::fputs("\r", rl_outstream);  // the library may have gone to where the caret was
  std::fflush(rl_outstream);
}
