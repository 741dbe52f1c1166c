/*
 * Compares the edit control for fields with a plain model of it, step by step through random
 * typing, pasting, deleting, undoing and converting. Keys and text go through the host's input and
 * pump, while commands are sent as messages. The control's code names its fields by address, so
 * wholeCode() puts their own codes in place of the addresses before the two are compared. Further
 * tests cover many fields at once, updates of nested fields, odd pasted text, and the caret around
 * fields.
 */
#include "fields/field_edit.h"
#include "fields/field_code.h"
#include "fields/field_node.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "platform/controls/control.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

// An expression as a plain list of characters and fields, with all that was done to it.
class PlainExpression {
 public:
  // A field shows its value. Its code has the codes of those within it between braces.
  struct Item {
    // One character of text, or the whole value of a field, so a position in the shown text can
    // lie inside an item.
    std::wstring shown;
    // Empty for a plain character, which is how the two kinds are told apart.
    std::wstring code;  // of a field

    friend bool operator==(const Item&, const Item&) = default;
  };
  using Items = std::vector<Item>;

  std::wstring shown() const {
    return joined([](const Item& item) { return item.shown; });
  }
  std::wstring code() const {
    return joined([](const Item& item) { return item.code.empty() ? item.shown : L"{" + item.code + L"}"; });
  }

  // Of text, with the fields that the selection touches in whole. A caret in a field stands behind it.
  void replace(int from, int end, std::wstring_view with, bool isNamed) {
    const auto [first, last] = touched(from, end);
    // Deleting nothing records no step, or the next undo would seem to do nothing.
    if (first == last && with.empty()) return;
    Items after = items_;
    after.erase(after.begin() + first, after.begin() + last);
    Items added;
    // Even a pasted code goes in character by character; convertCodes() makes a field of it
    // afterwards.
    for (const wchar_t c : with) added.push_back({std::wstring(1, c), L""});
    after.insert(after.begin() + first, added.begin(), added.end());
    change(std::move(after), isNamed);
    // Comes after the edit has its own step, so that undo can take back the conversion and leave
    // the text as it was typed.
    convertCodes();
  }
  void erase(int from, int end) { replace(from, end, L"", true); }

  // The one with which the selection begins becomes text.
  void convertFieldToText(int from, int end) {
    const auto at = touched(from, end).first;
    // The test for an empty selection has to come first: with a caret at the very end, the index
    // would lie behind the last item.
    if (from >= end || items_[static_cast<std::size_t>(at)].code.empty()) return;
    Items after = items_;
    // Copied, for erasing the item destroys its text.
    const std::wstring value = after[static_cast<std::size_t>(at)].shown;
    after.erase(after.begin() + at);
    for (std::size_t i = 0; i < value.size(); ++i)
      after.insert(after.begin() + at + static_cast<int>(i), {std::wstring(1, value[i]), L""});
    // Codes aren't looked for here. The value of "\Say c" is "%<\Say a>%", and it stays text until
    // a later replace() scans it.
    change(std::move(after), false);
  }
  // Shows what it did, for values don't change here.
  void updateField(int from, int end) {
    const auto at = touched(from, end).first;
    // Before and after are equal, yet the step counts: it empties the redo list and is undone like
    // a conversion.
    if (from < end && !items_[static_cast<std::size_t>(at)].code.empty()) change(items_, false);
  }

  void undo() { move(done_, undone_, &Step::before); }
  void redo() { move(undone_, done_, &Step::after); }

  // Takes a code without its %< and >%. An empty result is what convertCodes() treats as having no
  // value.
  static std::wstring valueOf(const std::wstring& code) {
    KxDbField field;
    field.setFieldCode(code);
    field.evaluate();
    return std::wstring(field.getFieldCode(KxDbField::kEvaluatedText).view());
  }

 private:
  struct Step {
    // True for typing, pasting and deleting; false for conversions and updates, which move() takes
    // together.
    bool isNamed;
    // Whole copies, so that undo and redo need only assign one of them.
    Items before, after;
  };

  template <typename Text>
  std::wstring joined(Text text) const {
    std::wstring all;
    for (const Item& item : items_) all += text(item);
    return all;
  }

  // Gives a range of items, its end excluded. With "a", a field showing "[x]" and "b", the
  // selection 2 to 3 lies within the field and gives {1, 2}. A caret at 2 gives {2, 2}, behind the
  // field, and a caret at 1 gives {1, 1}, before it.
  std::pair<int, int> touched(int from, int end) const {
    int first = 0, place = 0;
    const auto sizeOf = [&](int i) {
      return static_cast<int>(items_[static_cast<std::size_t>(i)].shown.size());
    };
    const int count = static_cast<int>(items_.size());
    while (first < count && place + sizeOf(first) <= from) place += sizeOf(first++);
    if (from == end) return place < from ? std::pair(first + 1, first + 1) : std::pair(first, first);
    int last = first;
    while (last < count && place < end) place += sizeOf(last++);
    return {first, last};
  }

  void change(Items after, bool isNamed) {
    // Must come before items_ is overwritten, since the step keeps the old state.
    done_.push_back({isNamed, items_, after});
    undone_.clear();
    items_ = std::move(after);
  }

  // The innermost first, among ordinary characters only. What has no value stays, and closes all around it.
  void convertCodes() {
    // Places of the "%<" that are not closed yet; the last one is the innermost.
    std::vector<std::size_t> open;
    // Where the scan starts again after a conversion. It moves behind a code without a value, so
    // that this one isn't tried again.
    std::size_t from = 0;
    // A field never matches, so a value that reads like a code is not converted a second time.
    const auto reads = [&](std::size_t at, std::wstring_view word) {
      for (std::size_t i = 0; i < word.size(); ++i)
        if (at + i >= items_.size() || !items_[at + i].code.empty() || items_[at + i].shown[0] != word[i])
          return false;
      return true;
    };
    for (std::size_t at = 0; at < items_.size(); ++at) {
      if (reads(at, L"%<")) {
        open.push_back(at++);
      } else if (reads(at, L">%") && !open.empty()) {
        const std::size_t start = open.back();
        // The evaluator gets the values of inner fields, the item keeps their codes. For "\Say
        // (%<\Say x>%)" that is "\Say ([x])" asked and "\Say ({\Say x})" kept.
        std::wstring asked, code;
        for (std::size_t i = start + 2; i < at; ++i) {
          asked += items_[i].shown;
          code += items_[i].code.empty() ? items_[i].shown : L"{" + items_[i].code + L"}";
        }
        const std::wstring value = valueOf(asked);
        if (value.empty()) {
          // Forgets the codes around it too: in "%<\Say (%<\Say ?>%)>%" the last >% then finds
          // nothing open, and the whole stays text.
          open.clear();
          // Steps onto the second character of >%; the loop goes on behind it, which is also where
          // from now points.
          from = ++at + 1;
          continue;
        }
        Items after = items_;
        // The + 2 takes in the closing >%, as start already stands on the opening %<.
        after.erase(after.begin() + static_cast<int>(start), after.begin() + static_cast<int>(at) + 2);
        after.insert(after.begin() + static_cast<int>(start), {value, code});
        change(std::move(after), false);
        open.clear();
        // The places have shifted, so the scan begins anew, and a code around this one is found
        // with the field inside it. If from is 0 this wraps around, and the loop's increment
        // brings it back to 0.
        at = from - 1;
      }
    }
  }

  // A named step moves alone; unnamed ones move together up to the next named one. After pasting
  // "%<\Say ab>%" the first undo takes back the conversion and shows the code, and the second
  // removes the paste. Redo goes the same way in reverse: first the paste, then the conversion.
  void move(std::vector<Step>& steps, std::vector<Step>& others, Items Step::*state) {
    const bool isNamed = !steps.empty() && steps.back().isNamed;
    while (!steps.empty()) {
      items_ = steps.back().*state;
      // Both lists hold the same steps in opposite order, so the one undone last is the first to
      // be redone.
      others.push_back(steps.back());
      steps.pop_back();
      if (isNamed || steps.empty() || steps.back().isNamed) break;
    }
  }

  Items items_;
  std::vector<Step> done_, undone_;
};

class FieldEditTest : public DocumentTest {
 protected:
  FieldEditTest() {
    // Some values read like a code.
    host.fieldEvaluators.byName[L"Say"] = [](std::wstring_view request, const auto&) -> FieldResult {
      // Gives the tests a code that fails, for instance "\Say ?".
      if (request.empty() || request.find(L'?') != request.npos) return Kstx::eKeyNotFound;
      // "c" answers with something that looks like a code, which must stay a value. Other requests
      // come back in brackets, "ab" as "[ab]".
      return request == L"c" ? std::wstring(L"%<\\Say a>%") : L"[" + std::wstring(request) + L"]";
    };
    window.Create(L"window", L"", WS_POPUP | WS_VISIBLE, {}, nullptr, 0);
    edit.Create(WS_VISIBLE, {}, &window, 1);
    edit.rootNode = &root;
    edit.loadText();
    // Keys go to the window with the focus, so press() and write() depend on this.
    edit.SetFocus();
  }
  // Destroys the windows while edit and root still exist, as members go only after this body.
  ~FieldEditTest() override { window.DestroyWindow(); }

  void press(const wchar_t* key) {
    host.machine.input.take({L"key", key});
    host.machine.pump.run();
  }
  void write(std::wstring_view text) {
    host.machine.input.type(text);
    host.machine.pump.run();
  }
  void paste(std::wstring_view text) {
    // A second control fills the clipboard, so that edit gets its text by ctrl+v as from a user.
    // The focus stays with edit.
    CRichEditCtrl source;
    source.Create(0, {}, &window, 2);
    source.SetWindowText(std::wstring(text).c_str());
    source.SetSel(0, -1);
    source.Copy();
    press(L"ctrl+v");
  }
  void command(int id) { edit.SendMessage(WM_COMMAND, static_cast<WPARAM>(id)); }

  std::wstring shownText() const {
    CString text;
    edit.GetWindowText(text);
    return std::wstring(text);
  }

  // With the codes of the children in the places of their placeholders.
  std::wstring wholeCode(const KxString& code, const FieldNode& node) const {
    const KxString whole =
        replacePlaceholders(code, CodePlaceholder::FieldAddress, [&](std::uint64_t address) {
          // Each level is searched among its own children only, and the codes of those are
          // resolved by recursion.
          for (const auto& child : node.children)
            if (reinterpret_cast<std::uintptr_t>(child->field.get()) == address)
              return KxString(L"{" + wholeCode(child->field->getFieldCode(), *child) + L"}");
          // A placeholder that names no child becomes visible in the comparison instead of
          // vanishing.
          return KxString(L"{none}");
        });
    return std::wstring(whole.view());
  }
  std::wstring wholeCode() const { return wholeCode(edit.codeText, root); }

  // Declared before edit, which points to it, and so destroyed after it.
  FieldNode root;
  CWnd window;
  CFieldEditCtrl edit;
};

TEST_F(FieldEditTest, IsAPlainListOfCharactersAndFields) {
  constexpr const wchar_t* kPasted[] = {L"%<\\Say ab>%",
                                        L"%<\\Say c>%",
                                        L"%<\\Say ?>%",
                                        L"%<\\Say ",
                                        L">%",
                                        L"plain",
                                        L"%<\\Say (%<\\Say x>%%<\\Say y>%)>%"};
  constexpr int kUpdate = 1793, kConvert = 1794, kCut = 768;
  RandomNumbers numbers;
  const auto random = [&](int count) { return static_cast<int>(numbers() % static_cast<unsigned>(count)); };
  PlainExpression plain;
  for (int step = 0; step < 600; ++step) {
    const int size = static_cast<int>(plain.shown().size());
    // Half of the steps have a caret only, the others select up to 7 characters, fewer at the end
    // of the text.
    int from = random(size + 1), end = random(2) ? from : std::min(size, from + random(8));
    edit.SetSel(from, end);
    // Above 150 characters the actions 13 to 15 join in. They cut up to 39 characters, which keeps
    // the text from growing without end.
    const int action = random(size > 150 ? 16 : 13);
    const std::wstring before = plain.code();
    switch (action) {
      case 0:
      case 1:
      case 2: {
        // With > and % among them, typing can complete a code whose beginning was pasted.
        const wchar_t typed = L"abc+>%"[random(6)];
        write({&typed, 1});
        plain.replace(from, end, {&typed, 1}, true);
        break;
      }
      case 3:
      case 4:
      case 5: {
        const wchar_t* pasted = kPasted[random(static_cast<int>(std::size(kPasted)))];
        paste(pasted);
        plain.replace(from, end, pasted, true);
        break;
      }
      case 6:
        press(L"backspace");
        // A caret takes the character in front of it, and where that belongs to a field, touched()
        // widens it to the whole field. At 0 the range is empty and nothing happens.
        plain.erase(from == end ? std::max(from - 1, 0) : from, end);
        break;
      case 7:
        press(L"delete");
        plain.erase(from, from == end ? std::min(end + 1, size) : end);
        break;
      case 8:
        command(kUpdate);
        plain.updateField(from, end);
        break;
      case 9:
        command(kConvert);
        plain.convertFieldToText(from, end);
        break;
      case 10:
      case 11:
        // One to four times, which can go past the last step; then neither side may change.
        for (int times = random(4); times >= 0; --times) {
          press(action == 10 ? L"ctrl+z" : L"ctrl+y");
          action == 10 ? plain.undo() : plain.redo();
        }
        break;
      default:
        end = std::min(size, from + random(40));
        edit.SetSel(from, end);
        command(kCut);
        plain.erase(from, end);
        break;
    }
    // Stops at the first difference, since later steps would start from unequal texts.
    ASSERT_EQ(shownText(), plain.shown())
        << step << " " << action << " " << from << " " << end << text::toUtf8(before);
    ASSERT_EQ(wholeCode(), plain.code())
        << step << " " << action << " " << from << " " << end << text::toUtf8(before);
  }

  // What is committed reads the same, after it was opened again too.
  const std::wstring code = L"\\Say " + wholeCode();
  // Set from codeText with its addresses, not from wholeCode(), because commit() finds the
  // children by their placeholders.
  root.field->setFieldCode(KxString(L"\\Say ") + edit.codeText.view());
  const KxDbObjectPointer<KxDbField> field = root.commit();
  FieldNode loaded;
  ASSERT_TRUE(loaded.loadFromField(field.get()));
  EXPECT_EQ(wholeCode(loaded.field->getFieldCode(), loaded), code);
}

TEST_F(FieldEditTest, ShowsEveryFieldOfManyAndThoseWithoutAValue) {
  std::wstring code, shown;
  for (int i = 0; i < 600; ++i) {
    root.children.push_back(std::make_unique<FieldNode>());
    KxDbField& field = *root.children.back()->field;
    // Every third field, starting with the first, gets a request that fails and is shown as
    // "----".
    const std::wstring request = i % 3 ? std::to_wstring(i) : L"?";
    field.setFieldCode(L"\\Say " + request);
    field.evaluate();
    // Fields with an odd number stand in the text twice, so one child has two placeholders.
    for (int times = 0; times < 1 + i % 2; ++times) {
      code += placeholderOf(&field).view();
      shown += i % 3 ? L"«[" + request + L"]»" : L"«----»";
    }
  }
  edit.codeText = code;
  edit.loadText();
  const auto look = [&] { return host.machine.windows.find(edit.m_hWnd)->control->look(); };
  EXPECT_EQ(look(), L"\"" + shown + L"\"");
  EXPECT_EQ(edit.codeText, code);
  // Loading is not an edit that could be undone.
  EXPECT_FALSE(edit.CanUndo());
  write(L"x");
  EXPECT_EQ(look(), L"\"" + shown + L"x\"");
  EXPECT_EQ(edit.codeText, code + L"x");
}

TEST_F(FieldEditTest, UpdatesWhatAFieldHoldsToo) {
  std::wstring now = L"old";
  // Captures now by reference, so that assigning to it changes what the next evaluation gives.
  host.fieldEvaluators.byName[L"Now"] = [&](std::wstring_view, const auto&) -> FieldResult { return now; };
  paste(L"%<\\Say %<\\Now x>%>%");
  EXPECT_EQ(shownText(), L"[old]");
  now = L"new";
  edit.SetSel(0, -1);
  command(1793);
  // The outer field's own code has not changed; its value is new only because the inner field was
  // evaluated again first.
  EXPECT_EQ(shownText(), L"[new]");
}

TEST_F(FieldEditTest, TakesWhateverIsPasted) {
  constexpr const wchar_t* kParts[] = {
      L"%<",  L">%",          L"\\AcExpr ",   L"(",
      L")",   L"\\_FldPtr 8", L"\\_FldIdx 0", L"\\_ObjId 99999999999999999999",
      L"1+",  L"2",           L" \\f \"",     L"%",
      L"\"",  L"Table(1).A1", L"\\Say x",     L"%s%n",
      L"\r\n"};
  RandomNumbers numbers;
  for (int round = 0; round < 300; ++round) {
    std::wstring pasted;
    for (unsigned parts = numbers() % 20; parts > 0; --parts) pasted += kParts[numbers() % std::size(kParts)];
    // Cleared only every 30 rounds, so that pastes also meet what earlier ones left behind. The
    // loop compares nothing; it is enough that the control gets through.
    if (round % 30 == 0) edit.SetWindowText(L"");
    paste(pasted);
  }
  edit.SetWindowText(L"");
  std::wstring start, end;
  for (int i = 0; i < 200; ++i) {
    start += L"%<\\Say ";
    end += L">%";
  }
  paste(start + L"x" + end);
  // With 200 codes nested, at least the two outermost are still text: the control doesn't convert
  // to any depth.
  EXPECT_TRUE(shownText().starts_with(L"%<\\Say %<"));
  root.field->setFieldCode(KxString(L"\\Say ") + edit.codeText.view());
  EXPECT_TRUE(root.commit());
}

TEST_F(FieldEditTest, KeysAndClicksPassFieldsInWhole) {
  // Shown as "ab[x]cd", with the field from 2 to 5 and the end at 7.
  paste(L"ab%<\\Say x>%cd");
  const auto selected = [&] {
    CHARRANGE selection;
    edit.GetSel(selection);
    return std::pair<int, int>(selection.cpMin, selection.cpMax);
  };
  using Selection = std::pair<int, int>;
  const struct {
    int from, end;
    const wchar_t* key;
    Selection after;
  } kCases[] = {
      {2, 2, L"right", {5, 5}},       {2, 2, L"shift+right", {2, 5}}, {5, 5, L"left", {2, 2}},
      {5, 5, L"shift+home", {2, 5}},  {1, 1, L"right", {2, 2}},       {7, 7, L"left", {6, 6}},
      {1, 2, L"shift+right", {1, 5}}, {6, 6, L"home", {0, 0}},        {6, 5, L"shift+left", {2, 6}},
      {2, 5, L"ctrl+a", {0, 7}},
  };
  for (const auto& each : kCases) {
    // SetSel() leaves the caret at the end of the selection, so one with the caret in front has to
    // be made by key. {6, 5} selects 5 to 6, and the next shift+left jumps over the field to 2.
    if (each.from > each.end) {  // with the caret in front
      edit.SetSel(each.from, each.from);
      press(L"shift+left");
    } else {
      edit.SetSel(each.from, each.end);
    }
    press(each.key);
    EXPECT_EQ(selected(), each.after) << each.from << text::toUtf8(each.key);
  }
  // Width of a character in the test host, in pixels: click(3) lands at 24, inside the field.
  constexpr int kCharacter = 8;
  const auto click = [&](int character) {
    const LPARAM at = MAKELPARAM(character * kCharacter, 0);
    edit.SendMessage(WM_LBUTTONDOWN, MK_LBUTTON, at);
    edit.SendMessage(WM_LBUTTONUP, 0, at);
  };
  click(3);
  EXPECT_EQ(selected(), Selection(2, 5));
  click(1);
  EXPECT_EQ(selected(), Selection(1, 1));
}

}  // namespace
