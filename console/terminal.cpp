#include "console/terminal.h"

#include <histedit.h>
#include <langinfo.h>
#include <poll.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <clocale>
#include <cstdio>
#include <cstring>
#include <optional>

#include "console/signals.h"
#include "console/terminal_keys.h"
#include "strings/characters.h"

namespace {

constexpr int kHistoryLength = 1000;
constexpr int kPauseBehindEsc = 40;  // milliseconds; a key that begins with Esc sends the rest at once
constexpr wchar_t kEsc = 27, kCancel = 7, kEndKey = 4;
constexpr int kInput = STDIN_FILENO;

std::size_t commonLength(const std::vector<std::wstring>& all) {
  std::size_t length = all.front().size();
  for (const std::wstring& one : all)
    length = static_cast<std::size_t>(std::mismatch(all.front().begin(),
                                                    all.front().begin() + static_cast<std::ptrdiff_t>(length),
                                                    one.begin(), one.end())
                                          .first -
                                      all.front().begin());
  return length;
}

// The library writes and measures texts by the language of the process.
void useUtf8() {
  std::setlocale(LC_CTYPE, "");
  if (std::strcmp(nl_langinfo(CODESET), "UTF-8") != 0) std::setlocale(LC_CTYPE, "C.UTF-8");
}

}  // namespace

class Terminal::Editor {
 public:
  Editor() : line_((useUtf8(), el_init("kstx", stdin, stdout, stderr))), history_(history_winit()) {
    HistEventW event;
    history_w(history_, &event, H_SETSIZE, kHistoryLength);
    history_w(history_, &event, H_SETUNIQUE, 1);
    el_wset(line_, EL_CLIENTDATA, this);
    el_wset(
        line_, EL_PROMPT, +[](EditLine* line) { return of(line).prompt_.data(); });
    el_wset(line_, EL_EDITOR, L"emacs");
    el_wset(line_, EL_SIGNAL, 0);
    el_wset(line_, EL_HIST, history_w, history_);
    el_wset(
        line_, EL_GETCFN, +[](EditLine* line, wchar_t* key) { return of(line).readKey(*key); });
    bind(L"cancel", L"^G", [](EditLine*, wint_t) -> unsigned char { return CC_EOF; });
    bind(L"complete", L"^I", [](EditLine* line, wint_t) { return of(line).complete(); });
  }

  ~Editor() {
    HistEventW event;
    if (!file_.empty() && history_w(history_, &event, H_SAVE, file_.c_str()) >= 0)
      chmod(file_.c_str(), S_IRUSR | S_IWUSR);
    history_wend(history_);
    el_end(line_);
  }

  void useHistory(std::string file) {
    file_ = std::move(file);
    HistEventW event;
    history_w(history_, &event, H_LOAD, file_.c_str());
  }

  Line read(std::wstring prompt, const Completions& completions, bool takesKeys) {
    prompt_ = std::move(prompt);
    takesKeys_ = takesKeys;
    completions_ = &completions;
    ending_ = Ending::Enter;
    int length = 0;
    el_wset(line_, EL_PREP_TERM, 1);  // who sees the prompt may press any key already
    const wchar_t* typed = el_wgets(line_, &length);
    if (ending_ == Ending::Key) {
      std::fputs("\r\x1b[K", stdout);  // the prompt comes again
      return {ending_, std::move(key_)};
    }
    const bool isLine = ending_ == Ending::Enter || ending_ == Ending::Letters;
    if (!isLine || !typed || length <= 0) {
      std::fputs("\n", stdout);
      return {ending_ == Ending::Enter ? Ending::EndKey : ending_};
    }
    std::wstring text(typed, static_cast<std::size_t>(length));
    while (text.ends_with(L'\n') || text.ends_with(L'\r')) text.pop_back();
    HistEventW event;
    if (!text::trim(text).empty()) history_w(history_, &event, H_ENTER, text.c_str());
    return {ending_, std::move(text)};
  }

 private:
  using Function = unsigned char (*)(EditLine*, wint_t);

  static Editor& of(EditLine* line) {
    void* editor = nullptr;
    el_wget(line, EL_CLIENTDATA, &editor);
    return *static_cast<Editor*>(editor);
  }

  void bind(const wchar_t* name, const wchar_t* key, Function function) {
    el_wset(line_, EL_ADDFN, name, name, function);
    el_wset(line_, EL_BIND, key, name, nullptr);
  }

  // None at the end of the input.
  std::optional<unsigned char> readByte() {
    unsigned char byte = 0;
    if (!ahead_.empty()) {
      byte = static_cast<unsigned char>(ahead_.front());
      ahead_.erase(0, 1);
      return byte;
    }
    while (!signals::waitForInput(kInput)) {
      if (signals::haveEnded()) return std::nullopt;
      if (signals::takeInterrupt()) return kCancel;
      el_resize(line_);
    }
    return ::read(kInput, &byte, 1) == 1 ? std::optional(byte) : std::nullopt;
  }

  bool hasMore() const {
    pollfd waits{kInput, POLLIN, 0};
    return !ahead_.empty() || poll(&waits, 1, kPauseBehindEsc) > 0;
  }

  // Of a key that types no character. What it isn't is read again.
  std::optional<std::wstring> readNamedKey(unsigned char first) {
    constexpr std::size_t kLongest = 12;
    std::string sent(1, static_cast<char>(first));
    while (first == kEsc && sent.size() < kLongest && hasMore()) {
      const auto next = readByte();
      if (!next) break;
      sent += static_cast<char>(*next);
      const bool isLast = sent.size() > 2 && *next >= '@';
      if (isLast || (sent.size() == 2 && *next != '[' && *next != 'O')) break;
    }
    const auto name = terminalKey(sent);
    if (!name) ahead_.insert(0, sent, 1);
    return name;
  }

  int readKey(wchar_t& key) {
    const auto first = readByte();
    if (!first) {
      ending_ = Ending::Gone;
      return 0;
    }
    const LineInfoW* typed = el_wline(line_);
    const bool isEmpty = typed->lastchar == typed->buffer;
    if (takesKeys_ && !isEmpty && *first == kEndKey) {
      ending_ = Ending::Letters;
      key = L'\n';
      return 1;
    }
    if (takesKeys_ && isEmpty)
      if (auto name = readNamedKey(*first)) {
        key_ = std::move(*name);
        ending_ = Ending::Key;
        key = kCancel;
        return 1;
      }
    if (*first == kEsc) {
      key = hasMore() ? kEsc : kCancel;
    } else {
      std::string bytes(1, static_cast<char>(*first));
      const int more = *first >= 0xF0 ? 3 : *first >= 0xE0 ? 2 : *first >= 0xC0 ? 1 : 0;
      for (int i = 0; i < more; ++i)
        if (const auto next = readByte()) bytes += static_cast<char>(*next);
      const std::wstring decoded = text::fromUtf8(bytes);
      key = decoded.empty() ? L'?' : decoded[0];
    }
    if (key == kCancel) ending_ = Ending::Cancel;
    return 1;
  }

  unsigned char complete() {
    const LineInfoW* now = el_wline(line_);
    const std::wstring begun(now->buffer, now->cursor);
    const std::vector<std::wstring> found =
        *completions_ ? (*completions_)(begun) : std::vector<std::wstring>();
    if (found.empty()) return CC_ERROR;
    const std::size_t known = commonLength(found);
    if (known > begun.size() || found.size() == 1) {
      el_wdeletestr(line_, static_cast<int>(begun.size()));
      el_winsertstr(line_, found.front().substr(0, known).c_str());
      return CC_REFRESH;
    }
    std::string list = "\n";
    for (const std::wstring& one : found) list += text::toUtf8(one) + "  ";
    std::fputs((list + "\n").c_str(), stdout);
    return CC_REDISPLAY;
  }

  EditLine* const line_;
  HistoryW* const history_;
  std::string file_;
  std::wstring prompt_;
  const Completions* completions_ = nullptr;
  Ending ending_ = Ending::Enter;
  bool takesKeys_ = false;
  std::wstring key_;   // that ended the line
  std::string ahead_;  // was read already
};

Terminal::Terminal() : editor_(std::make_unique<Editor>()) {}
Terminal::~Terminal() = default;
void Terminal::useHistory(std::string file) { editor_->useHistory(std::move(file)); }
Terminal::Line Terminal::read(std::wstring prompt, const Completions& completions, bool takesKeys) {
  return editor_->read(std::move(prompt), completions, takesKeys);
}
