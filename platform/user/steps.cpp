#include "platform/user/steps.h"

#include <sstream>
#include <utility>

#include "platform/controls/control.h"
#include "platform/controls/plain_caption.h"
#include "platform/controls/tool_bar.h"
#include "platform/controls/tool_tips.h"
#include "platform/dialogs/template.h"
#include "platform/machine/device_context.h"
#include "platform/machine/drop_files.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/menus.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "platform/machine/windows.h"
#include "platform/strings/whole_number.h"
#include "platform/user/file_names.h"
#include "platform/user/input.h"
#include "platform/user/step_names.h"
#include "platform/user/wait.h"
#include "strings/characters.h"
#include "strings/format.h"
#include "win/controls.h"
#include "win/dialog.h"
#include "win/keys.h"
#include "win/rich_edit.h"

namespace {

std::wstring_view firstWord(std::wstring_view text) { return text.substr(0, text.find(L' ')); }

// The answers of a question have numbers of their own.
std::wstring nameOf(const Window& control) {
  const bool isAnswer = control.className == L"Button" && (control.style & BS_TYPEMASK) == BS_COMMANDLINK;
  const wchar_t* name = isAnswer ? nullptr : nameOfControl(control.id);
  return name ? name : std::to_wstring(control.id);
}

constexpr struct {
  const wchar_t* verb;
  int key;
} kKeys[] = {{L"enter", VK_RETURN}, {L"tab", VK_TAB}, {L"esc", VK_ESCAPE}};

// A button that opens another dialog ends with them, which nobody types.
std::wstring withoutDots(std::wstring caption) {
  for (const std::wstring_view dots : {L"...", L"…"})
    if (caption.ends_with(dots)) caption.resize(caption.size() - dots.size());
  return caption;
}

// Some dialogs give their buttons numbers of their own, but the usual captions. Boxes to tick and the button
// that Enter presses anyway may be left out.
std::function<void()> captionedButtonAction(HWND dialog, const std::wstring& caption,
                                            bool onlyPlain = false) {
  for (const HWND child : controlsOf(dialog)) {
    const auto control = Machine::current().windows.find(child);
    const bool isMeant = !onlyPlain || (control->style & BS_TYPEMASK) == BS_PUSHBUTTON;
    if (control->className == L"Button" && isMeant &&
        text::equalNoCase(withoutDots(plainCaption(control->text)), withoutDots(caption)))
      // Another page may have a button of the same name.
      if (auto action = dialogAction(dialog, {L"click", std::to_wstring(control->id)})) return action;
  }
  return nullptr;
}

std::function<void()> namedButtonAction(HWND dialog, const std::wstring& typed) {
  if (!controlNamed(typed) || text::wholeNumber(typed)) return nullptr;
  if (auto action = dialogAction(dialog, {L"click", typed})) return action;
  if (auto action = captionedButtonAction(dialog, typed)) return action;
  return captionedButtonAction(dialog, captionOfControl(*controlNamed(typed)));
}

std::shared_ptr<Window> focusIn(HWND dialog) {
  const auto focus = Machine::current().windows.find(GetFocus());
  return focus && IsChild(dialog, focus->handle) && focus->control ? focus : nullptr;
}

// What is chosen there may fill other controls, which the user wants to see first.
bool isDropDownList(const Window& control) {
  return control.className == L"ComboBox" && (control.style & CBS_DROPDOWNLIST) == CBS_DROPDOWNLIST;
}

bool isOpenList(const Window& control) {
  constexpr const wchar_t* kLists[] = {L"ListBox", L"SysListView32", L"SysTreeView32", L"SysTabControl32"};
  return std::find(std::begin(kLists), std::end(kLists), control.className) != std::end(kLists);
}

// Chooses what a list or a row of tabs names so; that with the focus comes first, and lists that drop down
// come last.
std::function<void()> listedAction(HWND dialog, const std::wstring& typed) {
  std::vector<HWND> all = controlsOf(dialog);
  all.insert(all.begin(), GetFocus());
  for (const auto isList : {isOpenList, isDropDownList})
    for (const HWND handle : all) {
      const auto control = Machine::current().windows.find(handle);
      if (!control || !control->control || !isList(*control) || !IsChild(dialog, handle)) continue;
      if (!IsWindowVisible(handle) || !IsWindowEnabled(handle)) continue;
      if (const auto action = control->control->action(L"set", typed))
        return [handle, action] {
          SetFocus(handle);
          action();
        };
    }
  return nullptr;
}

// Presses the button or turns to the page that has just this caption. A file can still be called "save".
std::function<void()> captionAction(HWND dialog, const std::wstring& caption) {
  if (const auto action = captionedButtonAction(dialog, caption, true)) return action;
  if (caption.starts_with(L'#')) return nullptr;  // the number of a page
  for (const HWND child : controlsOf(dialog)) {
    const auto control = Machine::current().windows.find(child);
    const bool isRowOfPages = control->className == L"SysTabControl32" && control->control;
    if (!isRowOfPages || !IsWindowVisible(child) || !IsWindowEnabled(child)) continue;
    if (const auto action = control->control->action(L"set", caption)) return action;
  }
  return nullptr;
}

// Typed text goes into the edit with the focus; elsewhere it presses the button that it names. For whole
// lines the name of a button or a page always leads there, unless the line is marked as text, and other text
// is the user's last word.
std::function<void()> typingAction(HWND dialog, const std::wstring& typed, bool isMarked) {
  const std::wstring plain(text::trim(typed));
  const bool isWholeLine = typesWholeLines(Machine::current().user.typist);
  const auto focus = focusIn(dialog);
  const bool isForField = isMarked && focus && focus->control->action(L"type", typed);
  if (isWholeLine && !isForField) {
    if (const auto action = namedButtonAction(dialog, plain)) return action;
    // An entry of a list may have the same name, and is nearer.
    const bool isEntry = focus && isDropDownList(*focus) && focus->control->action(L"type", typed);
    if (const auto action = isEntry || plain.empty() ? nullptr : captionAction(dialog, plain)) return action;
  }
  if (focus)
    if (const auto action = focus->control->action(L"type", typed)) {
      if (!isWholeLine || (focus->style & ES_WANTRETURN) || isDropDownList(*focus)) return action;
      return [action] {
        action();
        Machine::current().input.key(VK_RETURN);
      };
    }
  const std::wstring name = text::equalNoCase(plain, L"y")   ? L"yes"
                            : text::equalNoCase(plain, L"n") ? L"no"
                                                             : plain;
  if (const auto action = namedButtonAction(dialog, name)) return action;
  if (const auto action = captionedButtonAction(dialog, plain)) return action;
  return listedAction(dialog, plain);
}

// "x y" in a control, as on a picture.
std::function<void()> clickingAction(HWND control, const std::wstring& where) {
  std::wistringstream numbers(where);
  int x = 0, y = 0;
  if (!(numbers >> x >> y)) return nullptr;
  return [control, at = MAKELPARAM(x, y)] {
    SendMessageW(control, WM_LBUTTONDOWN, MK_LBUTTON, at);
    SendMessageW(control, WM_LBUTTONUP, 0, at);
  };
}

// Several files stand with ";" between them.
std::function<void()> droppingAction(HWND control, std::wstring_view names) {
  if (!acceptsFiles(control)) return nullptr;
  std::vector<std::wstring> files;
  for (std::size_t from = 0; from < names.size();) {
    const std::size_t to = std::min(names.find(L';', from), names.size());
    files.emplace_back(text::trim(names.substr(from, to - from)));
    from = to + 1;
  }
  return [control, files] { dropFiles(control, files); };
}

std::function<void()> explainingAction(HWND control) {
  const std::wstring tip = toolTipOf(control);
  if (tip.empty()) return nullptr;
  return [tip] { Machine::current().transcript.show(Channel::Dialog, tip + L"\n"); };
}

// Of a text each blank counts but the first, which ends the name before it.
std::wstring wordsFor(const Window& control, std::wstring_view behindName) {
  const bool isText = control.className == L"Edit" || control.className == RICHEDIT_CLASSW;
  return std::wstring(isText && !behindName.empty() ? behindName.substr(1) : text::trim(behindName));
}

// What a control shows that paints itself.
std::wstring drawnText(const Window& control) {
  std::wstring all;
  if (control.picture)
    for (const auto& drawn : control.picture->drawn)
      if (!drawn.text.empty()) all += (all.empty() ? L"" : L" ") + drawn.text;
  return all;
}

}  // namespace

std::function<void()> dialogAction(HWND dialog, const Step& step) {
  if (step.verb == L"text") return typingAction(dialog, step.argument, step.isMarked);
  for (const auto& known : kKeys)
    if (known.verb == step.verb) return [key = known.key] { Machine::current().input.key(key); };

  if (step.verb == L"close" && step.argument.empty() && Machine::current().menus.canClose(dialog))
    return [dialog] { SendMessageW(dialog, WM_CLOSE, 0, 0); };

  const std::wstring_view name = firstWord(step.argument);
  const auto id = controlNamed(name);
  if (!id) return nullptr;
  if (auto action = toolBarAction(dialog, step.verb, *id)) return action;
  const HWND handle = controlOf(dialog, *id);
  if (!IsWindowVisible(handle)) return nullptr;
  if (step.verb == L"tip") return explainingAction(handle);
  if (!IsWindowEnabled(handle)) return nullptr;
  if (step.verb == L"focus") return [handle] { SetFocus(handle); };

  const auto window = Machine::current().windows.find(handle);
  const std::wstring rest = wordsFor(*window, std::wstring_view(step.argument).substr(name.size()));
  if (step.verb == L"drop") return droppingAction(handle, rest);
  if (step.verb == L"click")
    if (const auto action = clickingAction(handle, rest)) return action;
  const auto action = window->control ? window->control->action(step.verb, rest) : nullptr;
  if (!action) return nullptr;
  return [window, action] {
    SetFocus(window->handle);
    // A field that is left may take the focus back, to have its entry mended first.
    if (GetFocus() == window->handle) action();
  };
}

std::wstring dialogLook(HWND dialog) {
  const Windows& windows = Machine::current().windows;
  const auto window = windows.find(dialog);
  if (!window) return L"";
  std::wstring look = window->text.empty() ? L"" : window->text + L"\n";
  if (window->control && window->id != kNoId) look = nameOf(*window) + L": " + look;  // it can be clicked
  if (const std::wstring drawn = drawnText(*window); !drawn.empty() && window->className == kDialogClass)
    look += L"  " + drawn + L"\n";
  for (const HWND child : controlsOf(dialog)) {
    const auto control = windows.find(child);
    if (!IsWindowVisible(child)) continue;
    const wchar_t* disabled = IsWindowEnabled(child) ? L"" : L" (disabled)";
    std::wstring seen = control->control ? control->control->look() : control->text;
    if (seen.empty()) seen = drawnText(*control);
    // A text that is only read needs no number, and a toolbar has those of its buttons.
    const bool isBar = control->control && control->control->holdsControls();
    const bool isText = isBar || (control->className == L"Static" && !(control->style & SS_NOTIFY));
    const bool isFrame = control->className == L"Button" && (control->style & BS_TYPEMASK) == BS_GROUPBOX;
    if ((isText || isFrame) && seen.empty()) continue;
    const std::wstring name = isText || control->id == kNoId ? L"" : nameOf(*control) + L": ";
    look += text::format(L"  %s%s%s\n", name, seen, disabled);
  }
  return look;
}

namespace {

// What a typed line and the keys would do: "File name <plan.dwg> (Enter = Save, Esc = Cancel): ".
std::wstring dialogPrompt(HWND dialog) {
  const Windows& windows = Machine::current().windows;
  const auto focus = focusIn(dialog);
  const bool takesText = focus && focus->control->action(L"type", L"");
  std::wstring before, subject, buttons, enter, esc;
  for (const HWND child : controlsOf(dialog)) {
    const auto control = windows.find(child);
    if (!IsWindowVisible(child) || !IsWindowEnabled(child)) continue;
    if (takesText && focus == control) subject = before;
    before = control->className == L"Static" ? control->text : L"";
    if (control->className != L"Button") continue;
    const DWORD type = control->style & BS_TYPEMASK;
    if (type != BS_PUSHBUTTON && type != BS_DEFPUSHBUTTON) continue;
    const std::wstring name = nameOf(*control);
    if (!text::isDigit(name[0])) buttons += (buttons.empty() ? L"" : L", ") + name;
    if (type == BS_DEFPUSHBUTTON && enter.empty()) enter = control->text;
    if (focus == control) enter = control->text;
    if (control->id == IDCANCEL) esc = control->text;
  }
  if (takesText)
    subject += (subject.empty() ? L"<" : L" <") + focus->text + L">";
  else
    subject = buttons;
  std::wstring ways = enter.empty() ? L"" : L"Enter = " + enter;
  if (!esc.empty()) ways += (ways.empty() ? L"Esc = " : L", Esc = ") + esc;
  return subject + (ways.empty() ? L": " : L" (" + ways + L"): ");
}

class DialogWait : public Wait {
 public:
  DialogWait(HWND dialog, Channel channel, const std::function<bool()>& isOver)
      : dialog_(dialog), channel_(channel), isOver_(isOver) {
    const auto window = Machine::current().windows.find(dialog);
    if (!window) return;
    title_ = window->text;
    window->isSeen = true;
  }

  std::wstring name() const override { return L"the dialog \"" + title_ + L"\""; }
  bool isOver() const override { return isOver_(); }

  Wanted wanted() const override {
    const auto focus = focusIn(dialog_);
    return {.hasField = focus && focus->control->action(L"type", L""),
            .completions = [](std::wstring_view begun) {
              return filesBeginning(Machine::current().files, begun);
            }};
  }

  void show() override {
    const Machine& machine = Machine::current();
    const bool isPerson = machine.user.typist == Typist::Person;
    const std::wstring look = dialogLook(dialog_);
    const bool isCovered = isPerson && machine.transcript.count() != shown_;
    if (std::exchange(seen_, look) != look || isCovered) machine.transcript.show(channel_, look);
    if (isPerson) machine.transcript.show(Channel::Prompt, dialogPrompt(dialog_));
    shown_ = machine.transcript.count();
  }

  Taken take(const Step& step) override {
    if (step.verb == L"type") return hasFieldWithFocus() ? Taken::No : Taken::Refused;
    const auto action = dialogAction(dialog_, step);
    if (!action) return Taken::No;
    action();
    return Taken::Yes;
  }

 private:
  const HWND dialog_;
  const Channel channel_;
  const std::function<bool()>& isOver_;
  std::wstring title_, seen_;
  std::size_t shown_ = 0;  // entries, when it was shown last
};

}  // namespace

bool useDialog(HWND dialog, Channel channel, const std::function<bool()>& isOver) {
  if (isOver()) return true;
  DialogWait wait(dialog, channel, isOver);
  return Machine::current().pump.await(wait) || isOver();
}
