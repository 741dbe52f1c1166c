/*
 * Models a text with lists as paragraphs that know their words, a level and the id of their list.
 * Labels aren't stored in paragraphs: labels() counts them out from top to bottom, starting each
 * list with its entry in begins. Editing methods call push(), which brings begins up to date and
 * saves the state for undo, and then change the paragraphs between start() and end(). Copied and
 * pasted paragraphs bring labels in place of list ids; findLists() turns these into lists, and
 * joinCopied() settles which of them go on with lists of the text. shown() writes it all out for
 * comparison.
 */
#pragma once

#include <algorithm>
#include <map>
#include <ostream>
#include <regex>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include "tests/kxmd/text/editor/plain_history.h"

// A text as paragraphs with words, lists and levels, worked on as the user expects. All lists are numbered as
// in "1.2.".
class PlainLists {
 public:
  using Numbers = std::vector<int>;  // of all levels of a label
  // Level 0 is plain text, and items begin at level 1. A paragraph leaves its list by getting
  // level 0 while its list id stays behind, so the id means nothing unless isItem() holds.
  struct Paragraph {
    bool isItem() const { return level > 0; }
    std::wstring words;
    int level = 0;
    int list = 0;
    friend bool operator==(const Paragraph&, const Paragraph&) = default;
  };
  // The letter is an offset from 0 up to the length of the words. Places compare by paragraph
  // first, which start() and end() rely on.
  struct Place {
    int paragraph = 0;
    int letter = 0;
    friend auto operator<=>(const Place&, const Place&) = default;
  };
  struct State {
    // One empty paragraph, as the caret needs one to stand in.
    std::vector<Paragraph> paragraphs{1};
    std::map<int, Numbers> begins;  // of each list, whatever becomes its first item
    Place anchor, active;
  };
  using Action = PlainAction;
  using enum PlainAction;

  static std::wstring written(const Numbers& label) {
    std::wstring text;
    for (const int number : label) text += std::to_wstring(number) + L'.';
    return text;
  }
  // Words behind labels, such as "1.2.|words", with "<" and ">" around what is selected.
  std::wstring shown() const {
    std::wstring text;
    const std::vector<Numbers> numbers = labels();
    for (int i = 0; i < count(); ++i) {
      text += written(numbers[i]);
      std::wstring words = at(i).words;
      const auto mark = [&](const Place& place, wchar_t sign) {
        if (place.paragraph == i) words.insert(static_cast<std::size_t>(place.letter), 1, sign);
      };
      // The later mark goes in first, since "<" would shift the offset of ">" in the same
      // paragraph. A caret at 1 in "ab" gives "a<>b".
      mark(std::max(now.anchor, now.active), L'>');
      mark(std::min(now.anchor, now.active), L'<');
      text += L'|' + words + L'\n';
    }
    return text;
  }

  void type(std::wstring_view typed) {
    push(Typing);
    removeSelected(false);
    at(start().paragraph).words.insert(static_cast<std::size_t>(start().letter), typed);
    now.active.letter += static_cast<int>(typed.size());
    now.anchor = now.active;
  }
  // An empty item ends its list.
  void enter() {
    // Counts as typing, so that paragraphs begun between letters are undone together with them.
    push(Typing);
    removeSelected(isEverythingSelected());
    const auto [p, letter] = start();
    Paragraph& split = at(p);
    if (split.words.empty()) split.level = 0;
    // Copied after the level may have been taken away, so both halves become plain text when the
    // item was empty. It also has to be a copy because insert() below makes the reference to the
    // split paragraph invalid.
    Paragraph rest = split;
    rest.words = split.words.substr(static_cast<std::size_t>(letter));
    split.words.resize(static_cast<std::size_t>(letter));
    insert(p + 1, rest);
    placeCaret({p + 1, 0}, false);
  }
  // Whether it only takes the paragraph's indent away is up to its format.
  void backspace(bool onlyIndent) {
    if (onlyIndent && start() == end()) return push(Other);
    const Place place = start();
    const bool isEmptied = start() == end();
    // At the very start of plain text there is nothing to take, and no step is saved. Going on
    // would ask for the end of paragraph -1 below.
    if (isEmptied && place == Place{} && !at(0).isItem()) return;
    push(Backspace);
    if (!isEmptied) return removeSelected(false);
    // At the start of an item the first backspace takes the label away, and the next one joins the
    // paragraph with the one above.
    if (place.letter == 0 && at(place.paragraph).isItem()) return void(at(place.paragraph).level = 0);
    join(place.letter > 0 ? Place{place.paragraph, place.letter - 1} : endOf(place.paragraph - 1), place);
  }
  void remove() {
    const Place place = start();
    if (place != end()) {
      push(Delete);
      return removeSelected(isEverythingSelected());
    }
    if (place == endOf(count() - 1)) {
      // At the end of the text, delete has something to do only where the whole text is one empty
      // item: its label goes.
      if (count() > 1 || place.letter > 0 || !at(0).isItem()) return;
      push(Backspace);
      return void(at(0).level = 0);
    }
    push(Delete);
    // What follows an empty paragraph keeps its own number.
    if (at(place.paragraph).words.empty())
      return void(now.paragraphs.erase(now.paragraphs.begin() + place.paragraph));
    // Selects the next letter or the seam to the next paragraph. At a seam the letter can't be 0,
    // as empty paragraphs are dealt with above, so removeSelected() joins the two and doesn't take
    // them for whole paragraphs.
    now.active = place == endOf(place.paragraph) ? Place{place.paragraph + 1, 0}
                                                 : Place{place.paragraph, place.letter + 1};
    removeSelected(false);
  }

  void tab(bool deeper) {
    const bool isCaret = start() == end();
    if (isCaret && (!at(start().paragraph).isItem() || start().letter > 0)) return type(L"\t");
    push(Other);
    // A first paragraph that is selected from its middle stays out. Going from top to bottom lets
    // demote() and promote() see the levels already changed above.
    for (int i = start().paragraph + (start().letter > 0); i <= lastChosen(); ++i)
      deeper ? demote(i) : promote(i);
  }

  // Of a list on the chosen paragraphs.
  void makeList() {
    push(Other);
    rememberBeginnings();
    const int first = start().paragraph, last = lastChosen();
    for (int i = first; i <= last; ++i) {
      const int above = itemRightAbove(i);
      if (!at(i).isItem()) {
        // Blank paragraphs in a selection are passed over, while a caret on one does make it an
        // item.
        if (start() == end() || !isBlank(i)) makeItem(i, above, last);
      } else if (itemBefore(i) < 0 && above >= first) {
        // A list that begins within the selection below another item is merged with that item's
        // list, so that the chosen paragraphs are numbered through.
        moveList(at(i).list, at(above).list);
      }
    }
  }
  void endList() {
    push(Other);
    for (int i = start().paragraph; i <= lastChosen(); ++i) at(i).level = 0;
  }
  void restartList() {
    push(Other);
    const std::vector<Numbers> numbers = labels();
    for (int i = start().paragraph; i <= lastChosen(); ++i) {
      // Where an earlier item of the same list is in the selection too, the new list begun there
      // already has this one.
      if (!at(i).isItem() || itemBefore(i) >= start().paragraph) continue;
      Numbers begin = numbers[i];
      // Only the last number starts anew: 2.3. becomes 2.1.
      begin.back() = 1;
      // When the item is the first of its list, the whole list moves to the new one. Otherwise the
      // new list takes items until one of a higher level comes: restarting at 2. in 1., 2., 3.
      // gives 1., 1., 2.
      const int list = at(i).list, level = itemBefore(i) < 0 ? 1 : at(i).level, begun = newList(begin);
      for (int item = i; item < count(); ++item) {
        if (!at(item).isItem() || at(item).list != list) continue;
        if (at(item).level < level) break;
        at(item).list = begun;
      }
    }
  }
  void continueList() {
    push(Other);
    for (int i = start().paragraph; i <= lastChosen(); ++i) {
      // The nearest item above of whatever list. Plain text becomes an item like it, and a list
      // that begins here is merged with it; items further down in their list stay as they are.
      const int earlier = anyItemBefore(i);
      if (earlier < 0) continue;
      if (!at(i).isItem())
        at(i).level = at(earlier).level, at(i).list = at(earlier).list;
      else if (itemBefore(i) < 0)
        moveList(at(i).list, at(earlier).list);
    }
  }

  // On an empty line. False for one that stays text, as each does within an item.
  bool typeLabel(const Numbers& label) {
    const int i = start().paragraph, earlier = anyItemBefore(i);
    // Below 2. the labels 3. and 2.1. follow, and 1. begins a list. A label such as 1.1. may do
    // both: right below 1. it goes on there, elsewhere it begins a list of its own.
    const bool follows = earlier >= 0 && next(labels()[earlier], static_cast<int>(label.size())) == label,
               isFirst = std::all_of(label.begin(), label.end(), [](int number) { return number == 1; }),
               begins = isFirst && (label.size() == 1 || !follows);
    if (at(i).isItem() || (!follows && !begins)) return false;
    type(written(label) + L' ');
    // A second step behind the typing, so that the first undo gives the label back as typed text
    // and the next one removes it.
    push(Other);
    at(i).words.clear();
    placeCaret({i, 0}, false);
    at(i).list = begins ? newList(label) : at(earlier).list;
    at(i).level = static_cast<int>(label.size());
    return true;
  }

  struct Copied {
    struct Paragraph {
      std::wstring words;
      Numbers label;
    };
    std::vector<Paragraph> paragraphs;
    std::wstring rest;  // behind the last end of a paragraph
    // Where they came from, with the lists of the whole text.
    int listOf(std::size_t i) const {
      return i < paragraphs.size() ? lists[static_cast<std::size_t>(first) + i] : -1;
    }
    std::vector<int> lists;
    int first = 0;
    bool areWhole = false;
  };
  void copy() {
    if (start() == end()) return;
    copied = selected();
    copiedLines.clear();
  }
  Copied selected() const {
    Copied text;
    const std::vector<Numbers> numbers = labels();
    const auto isWhole = [&](int i) {
      return start() <= Place{i, 0} && (end().paragraph > i || end() == endOf(i));
    };
    // A last paragraph that is selected to its end comes with its label and not as rest. When
    // whole paragraphs are taken, an empty paragraph at the end would pass isWhole() too, though
    // the selection merely touches it. From "1.|ab" and "2.|cd", selected behind a to the end,
    // come b without a label and cd with 2.
    const bool isEndWhole = !takesWholeParagraphs() && isWhole(end().paragraph),
               isStartWhole =
                   isWhole(start().paragraph) && (isEndWhole || start().paragraph < end().paragraph);
    for (int i = start().paragraph; i <= end().paragraph; ++i) {
      const int from = i == start().paragraph ? start().letter : 0,
                to = i == end().paragraph ? end().letter : endOf(i).letter;
      const std::wstring words =
          at(i).words.substr(static_cast<std::size_t>(from), static_cast<std::size_t>(to - from));
      if (i == end().paragraph && !isEndWhole)
        text.rest = words;
      else
        text.paragraphs.push_back({words, i > start().paragraph || isStartWhole ? numbers[i] : Numbers()});
    }
    text.lists = lists();
    text.first = start().paragraph;
    text.areWhole = takesWholeParagraphs();
    return text;
  }
  void cut() {
    if (start() == end()) return;
    copy();
    push(Other);
    removeSelected(false);
  }

  // To a place outside of the selection. The end of the last paragraph doesn't go along, and whole ones leave
  // the rest of it as it is. Of several, a whole last one stays what it is where it is an item or nothing
  // stands behind it.
  void drop(Place to, bool copies) {
    push(Other);
    const Place from = start(), till = end();
    const int paragraphs = till.paragraph - from.paragraph;
    Copied text = selected();
    const bool isEndWhole = static_cast<int>(text.paragraphs.size()) > paragraphs;
    if (!copies) {
      // In this case the last paragraph just loses its first letters and keeps its own level,
      // where removeSelected() might join it to the first one and give it that one's.
      const bool takesParagraphs = paragraphs > 0 && from.letter == 0;
      if (to > from) {
        // The place moves up by what is taken out ahead of it. With "bc" dragged out of "abcde" to
        // 4, the letter becomes 4 + 1 - 3 = 2, between d and e.
        if (to.paragraph == till.paragraph) to.letter += (takesParagraphs ? 0 : from.letter) - till.letter;
        to.paragraph -= paragraphs;
      }
      if (takesParagraphs) {
        at(till.paragraph).words.erase(0, static_cast<std::size_t>(till.letter));
        now.paragraphs.erase(now.paragraphs.begin() + from.paragraph,
                             now.paragraphs.begin() + till.paragraph);
      } else {
        removeSelected(false);
      }
      rememberBeginnings();
    }
    const bool keepsLast =
        isEndWhole && paragraphs > 0 && (!text.paragraphs.back().label.empty() || to == endOf(to.paragraph));
    if (isEndWhole && !keepsLast) {
      text.rest = text.paragraphs.back().words;
      text.paragraphs.pop_back();
    }
    placeCaret(to, false);
    insertCopied(text, true, from.letter > 0);
    // insertCopied() leaves what stood behind the place in a paragraph of its own, which is joined
    // here to the last one dropped.
    if (const int behind = now.active.paragraph; keepsLast) join(endOf(behind - 1), {behind, 0});
    // What was dropped is selected afterwards.
    now.anchor = to;
  }
  void paste() {
    if (!copiedLines.empty()) return pasteLines(copiedLines);
    if (copied.paragraphs.empty() && copied.rest.empty()) return;
    push(Other);
    removeSelected(isEverythingSelected());
    rememberBeginnings();
    insertCopied(copied, true);
  }
  // Lines of another program.
  void pasteLines(std::vector<Copied::Paragraph> lines) {
    push(Other);
    removeSelected(isEverythingSelected());
    rememberBeginnings();
    const auto [p, letter] = start();
    // A copy, as the paragraph gives up its level below and gets it back further down, where it
    // may already have moved.
    const Paragraph caret = at(p);
    const bool isStartNew = letter == 0;
    // Only 1 begins a list. Another number that doesn't follow is text, unless it would stand within a list
    // and others go on from it. So is one behind words.
    Numbers last;
    // The last label ahead of the pasted lines. Behind words, the paragraph of the caret counts as
    // well.
    for (const Numbers& label : labelsUpTo(isStartNew ? p : p + 1))
      if (!label.empty()) last = label;
    const auto follows = [](const Numbers& label, const Numbers& earlier) {
      return !earlier.empty() && !label.empty() && next(earlier, static_cast<int>(label.size())) == label;
    };
    bool hasLabels = false;
    for (std::size_t i = 0; i < lines.size(); ++i) {
      Copied::Paragraph& line = lines[i];
      if (line.label.empty()) continue;
      const bool isBehindWords = !isStartNew && i == 0,
                 isFirst = std::ranges::all_of(line.label, [](int number) { return number == 1; }),
                 goesOn = caret.isItem() && i + 1 < lines.size() && follows(lines[i + 1].label, line.label);
      if (isBehindWords || !(isFirst || follows(line.label, last) || goesOn)) {
        line = {written(line.label) + L' ' + line.words, {}};
      } else {
        last = line.label;
        hasLabels = true;
      }
    }
    Copied text;
    for (const auto& [words, label] : lines) text.paragraphs.push_back({words, {}});
    text.rest = text.paragraphs.back().words;
    text.paragraphs.pop_back();
    // Plain for the time of the insertion, so that the lines come in without a list and get their
    // levels below.
    at(p).level = 0;
    insertCopied(text, false);
    const int end = now.active.paragraph;
    if (!hasLabels) {
      // Lines without a label among them all become what the paragraph at the caret was, items
      // included.
      for (int i = p; i <= end; ++i) at(i).level = caret.level, at(i).list = caret.list;
      return;
    }
    if (!isStartNew || lines.front().label.empty()) at(p).level = caret.level, at(p).list = caret.list;
    std::vector<std::pair<int, Numbers>> items;
    for (int i = p; i <= end; ++i)
      if (const auto& label = lines[static_cast<std::size_t>(i - p)].label;
          !label.empty() && (i > p || isStartNew))
        items.emplace_back(i, label);
    const int first = findLists(items, p);
    // Labels pasted into an item go on in its list, whatever list findLists() chose for them.
    if (caret.isItem()) moveList(first, caret.list);
    const bool hasWordsBehind = letter < static_cast<int>(caret.words.size());
    // Words that stood behind the caret and now follow a line without a label are an item again.
    if (hasWordsBehind && lines.back().label.empty()) at(end).level = caret.level, at(end).list = caret.list;
  }

  void moveTo(const Place& place, bool extends) {
    history.endRun();
    placeCaret(place, extends);
  }
  void undo() { history.undo(now); }
  void redo() { history.redo(now); }
  // A closed text only has its labels. Words that begin like one, up to a tab, are one. False when a level
  // begins with another number than 1, which it only keeps until its list is changed.
  bool reopen() {
    std::vector<std::pair<int, Numbers>> items;
    std::vector<Numbers> numbers = labels();
    for (int i = 0; i < count(); ++i) {
      if (!at(i).isItem()) numbers[i] = takeLabel(at(i).words);
      if (!numbers[i].empty()) items.emplace_back(i, numbers[i]);
    }
    now.begins.clear();
    // No old id may survive, since the lists have to be found from the labels alone.
    for (Paragraph& paragraph : now.paragraphs) paragraph.list = -1;
    findLists(items, 0);
    now.anchor = now.active = {};
    history = {};
    // Compares the numbers counted anew with those that were there. Below 1. a label 1.3. joins
    // the same list but counts as 1.1., which gives false.
    return std::all_of(items.begin(), items.end(), [written = labels()](const auto& item) {
      return written[static_cast<std::size_t>(item.first)] == item.second;
    });
  }

  int count() const { return static_cast<int>(now.paragraphs.size()); }
  Place endOf(int paragraph) const { return {paragraph, static_cast<int>(at(paragraph).words.size())}; }
  const Place& start() const { return std::min(now.anchor, now.active); }
  const Place& end() const { return std::max(now.anchor, now.active); }

  State now;
  std::vector<Copied::Paragraph> copiedLines;  // of another program, in place of a copy

 private:
  Paragraph& at(int i) { return now.paragraphs[static_cast<std::size_t>(i)]; }
  const Paragraph& at(int i) const { return now.paragraphs[static_cast<std::size_t>(i)]; }
  void placeCaret(const Place& place, bool extends) {
    now.active = place;
    if (!extends) now.anchor = place;
  }
  void insert(int i, const Paragraph& paragraph) {
    now.paragraphs.insert(now.paragraphs.begin() + i, paragraph);
  }

  static Numbers takeLabel(std::wstring& words) {
    std::wsmatch label;
    if (!std::regex_search(words, label, std::wregex(L"^([0-9]+\\.)+\t"))) return {};
    Numbers numbers;
    std::wistringstream text(label.str());
    // A number is added ahead of each attempt to read one, so the failed last attempt leaves one
    // too many, which is dropped below.
    for (wchar_t separator; text >> numbers.emplace_back() >> separator;)
      ;
    numbers.pop_back();
    words = label.suffix();
    return numbers;
  }
  // The label after this one at a level: after 1.2. comes 2. at level 1, 1.3. at level 2 and
  // 1.2.1. at level 3.
  static Numbers next(Numbers before, int level) {
    const bool isNewLevel = static_cast<int>(before.size()) < level;
    before.resize(static_cast<std::size_t>(level), 1);
    if (!isNewLevel) ++before.back();
    return before;
  }
  std::vector<Numbers> labels() const {
    std::vector<Numbers> all;
    std::map<int, Numbers> last;
    for (const Paragraph& paragraph : now.paragraphs) {
      all.emplace_back();
      if (!paragraph.isItem()) continue;
      const auto before = last.find(paragraph.list);
      if (before == last.end()) {
        // The first item shows what the list begins with, cut or filled with 1 to its level. at()
        // throws for an unknown id, so each list needs an entry, as newList() makes one. Lists
        // count separately, and text or other lists in between don't disturb them.
        all.back() = now.begins.at(paragraph.list);
        all.back().resize(static_cast<std::size_t>(paragraph.level), 1);
      } else {
        all.back() = next(before->second, paragraph.level);
      }
      last[paragraph.list] = all.back();
    }
    return all;
  }
  void rememberBeginnings() {
    const std::vector<Numbers> numbers = labels();
    // From the bottom up, so that the first item of a list writes last and its label stays.
    for (int i = count(); i-- > 0;)
      if (at(i).isItem()) now.begins[at(i).list] = numbers[i];
  }
  int newList(Numbers begin) {
    now.begins[++lastList] = std::move(begin);
    return lastList;
  }
  // Afterwards the items count through in the order in which they stand.
  void moveList(int from, int to) {
    for (Paragraph& paragraph : now.paragraphs)
      if (paragraph.isItem() && paragraph.list == from) paragraph.list = to;
  }

  // Each goes on from the nearest list whose next number it has, or else below the nearest last item whose
  // label it begins with. Answers the list of the first.
  int findLists(const std::vector<std::pair<int, Numbers>>& items, int known) {
    std::vector<std::pair<int, Numbers>> last;  // the list and its last label, the nearest at the end
    const auto add = [&](int list, const Numbers& label) {
      // The list moves to the end of the row, as the searches below run from there and take the
      // nearest first.
      std::erase_if(last, [&](const auto& other) { return other.first == list; });
      last.emplace_back(list, label);
    };
    // Paragraphs from known on may still have the id -1, for which labels() would find no
    // beginning.
    const std::vector<Numbers> before = labelsUpTo(known);
    for (int i = 0; i < known; ++i)
      if (at(i).isItem()) add(at(i).list, before[i]);
    int first = -1;
    for (const auto& [i, label] : items) {
      const int level = static_cast<int>(label.size());
      // With one list at 2. and a nearer one at 1.1., the label 3. goes to the first and 1.2. to
      // the second.
      const auto goesOn = [&](const auto& other) { return next(other.second, level) == label; };
      const auto isAbove = [&](const auto& other) {
        // Lets 2.5. go below a last item 2. although 2.1. would be next. A label of one level has
        // nothing above it, so 5. without a 4. begins a list.
        return other.second == Numbers(label.begin(), label.end() - 1);
      };
      auto found = std::find_if(last.rbegin(), last.rend(), goesOn);
      if (found == last.rend()) found = std::find_if(last.rbegin(), last.rend(), isAbove);
      at(i).list = found == last.rend() ? newList(label) : found->first;
      at(i).level = level;
      add(at(i).list, label);
      if (first < 0) first = at(i).list;
    }
    return first;
  }
  std::vector<Numbers> labelsUpTo(int end) const {
    // A label depends just on the paragraphs above it, so a shortened copy gives the same ones.
    PlainLists part;
    part.now = now;
    part.now.paragraphs.resize(static_cast<std::size_t>(end));
    return part.labels();
  }

  std::vector<int> lists() const {
    std::vector<int> all;
    for (const Paragraph& paragraph : now.paragraphs) all.push_back(paragraph.isItem() ? paragraph.list : -1);
    return all;
  }
  // Whether whole paragraphs were cut from there, and nothing has changed since.
  bool hasLeft(const Copied& text, const Place& place) const {
    std::vector<int> left = text.lists;
    const auto first = left.begin() + text.first;
    // Without the copied paragraphs, the ids of the lists at the time of copying have to be those
    // of the text now. Words aren't compared.
    left.erase(first, first + std::ssize(text.paragraphs));
    return text.areWhole && place == Place{text.first, 0} && left == lists();
  }

  void insertCopied(const Copied& text, bool hasFormat, bool beginsInParagraph = false) {
    const auto [p, letter] = start();
    Paragraph& caret = at(p);
    // The paragraph of the caret is split: what stood before goes to the first one inserted, and
    // the rest stays and moves down to end. One paragraph "x" with the rest "y", put at 2 in
    // "abcd", gives "abx" and "ycd" with the caret behind y.
    const std::wstring before = caret.words.substr(0, static_cast<std::size_t>(letter));
    caret.words.erase(0, static_cast<std::size_t>(letter));
    const int length = static_cast<int>(text.rest.size()), end = p + static_cast<int>(text.paragraphs.size());
    caret.words = text.rest + caret.words;
    if (text.paragraphs.empty()) {
      caret.words = before + caret.words;
      return placeCaret({p, letter + length}, false);
    }
    // Asked before anything is inserted, as it compares the lists of the text as they are without
    // the copy.
    const bool isPutBack = hasFormat && hasLeft(text, {p, letter});
    // Ids above this one belong to lists that findLists() begins for the copy, which is how
    // joinCopied() tells them from those of the text.
    const int lastKnown = now.begins.empty() ? -1 : now.begins.rbegin()->first;
    std::vector<Numbers> numbers = labels();
    std::vector<std::pair<int, Numbers>> items;
    for (int i = p; i < end; ++i) {
      const Copied::Paragraph& from = text.paragraphs[static_cast<std::size_t>(i - p)];
      insert(i, {from.words, 0, -1});
      numbers.insert(numbers.begin() + i, from.label);
      if (!from.label.empty()) items.emplace_back(i, from.label);
    }
    // Nothing of the text is known to it here, so the copied items first form lists among
    // themselves.
    const int first = findLists(items, 0);
    at(p).words = before + at(p).words;
    const Paragraph rest = at(end);
    // Words put into the middle of an item, or taken from the middle of a paragraph, leave the
    // first paragraph what the one at the caret was.
    if (hasFormat && rest.isItem() && (letter > 0 || beginsInParagraph))
      at(p).level = rest.level, at(p).list = rest.list, numbers[p] = numbers[end];
    if (isPutBack) {
      // Cut paragraphs that return to their place get back the lists they were in, and these begin
      // again with the labels from before.
      for (const auto& [i, label] : items) at(i).list = text.listOf(static_cast<std::size_t>(i - p));
      for (int i = count(); i-- > 0;)
        if (at(i).isItem()) now.begins[at(i).list] = numbers[i];
    } else if (first >= 0) {
      // A section put into plain text has no list that must go on, so the list it brings stays its
      // own.
      joinCopied(text, p, lastKnown, !rest.isItem() && isSection(text) ? -1 : first, numbers);
    }
    placeCaret({end, length}, false);
  }
  // An item ends the lists that began behind its own. The list that goes on joins one that hasn't ended;
  // another one does that has lost its beginning, or is the lost beginning of what follows the copy.
  void joinCopied(const Copied& text, int p, int lastKnown, int goingOn,
                  const std::vector<Numbers>& numbers) {
    const int end = p + static_cast<int>(text.paragraphs.size());
    const auto cameFrom = [&](int list, int i) {
      // For a paragraph ahead of p the index wraps round to a huge one, and listOf() answers -1.
      return text.listOf(static_cast<std::size_t>(i - p)) == list;
    };
    const auto isWhole = [&](int i) {
      return std::ranges::all_of(numbers[static_cast<std::size_t>(i)], [](int n) { return n == 1; });
    };
    const int last = anyItemBefore(end);
    // If the copy's last item is of the list that goes on and an item follows the copy, both
    // become one list.
    if (last >= p && at(last).list == goingOn && at(end).isItem()) moveList(goingOn, at(end).list);
    struct Open {
      // The item is the first one met since the list was opened; its label tells whether the list
      // still has its beginning.
      int list, item;
      bool isBeside;
    };
    std::vector<Open> open;
    std::set<int> known, lasting;
    const auto goOn = [&](int i) {
      const auto own = std::ranges::find(open, at(i).list, &Open::list);
      // False for a list that wasn't open. One that was open closes those opened behind it, except
      // the lasting ones.
      if (own == open.end()) return open.push_back({at(i).list, i, true}), false;
      own->isBeside = true;
      open.erase(
          std::remove_if(own + 1, open.end(), [&](const Open& one) { return !lasting.contains(one.list); }),
          open.end());
      return true;
    };
    // Finds lists of the text that come back after an item of an outer list has closed them. In
    // the order A, B, A, B the second A closes B, and the last B makes it lasting, so that A
    // doesn't close it below.
    for (int i = 0; i < count(); ++i)
      if (at(i).isItem() && at(i).list <= lastKnown && !goOn(i) && !known.insert(at(i).list).second)
        lasting.insert(at(i).list);
    open.clear();
    for (int i = 0; i < count(); ++i) {
      if (!at(i).isItem()) {
        for (Open& one : open)
          if (one.list > lastKnown ? isWhole(one.item) || !(isBlank(i) || (i >= p && i < end)) : !isBlank(i))
            one.isBeside = false;
        continue;
      }
      const int list = at(i).list;
      const auto isOwn = [&](const Open& one) { return one.list == at(i).list; };
      // A copied list met for the first time looks for a list of the text to join if it is the one
      // that goes on or doesn't begin with 1.
      if (list > lastKnown && std::ranges::none_of(open, isOwn) && (list == goingOn || !isWhole(i))) {
        const auto above = std::find_if(open.rbegin(), open.rend(), [&](const Open& one) {
          return one.list <= lastKnown && (one.isBeside || list == goingOn || cameFrom(one.list, i));
        });
        if (above != open.rend()) moveList(list, above->list);
      } else if (i >= end && !open.empty() && open.back().list > lastKnown &&
                 (open.back().isBeside ||
                  (i == end && open.back().list == goingOn && cameFrom(list, open.back().item))) &&
                 (!isWhole(open.back().item) || itemBefore(i) < 0)) {
        moveList(open.back().list, list);
        // The list stays open under its new id, or goOn() below would take it for a new one.
        open.back().list = list;
      }
      goOn(i);
    }
  }

  // Words and, below them, a list from its first item on.
  static bool isSection(const Copied& text) {
    const auto item = std::find_if(text.paragraphs.begin(), text.paragraphs.end(),
                                   [](const Copied::Paragraph& from) { return !from.label.empty(); });
    return item != text.paragraphs.end() && std::ranges::all_of(item->label, [](int n) { return n == 1; }) &&
           std::any_of(text.paragraphs.begin(), item,
                       [](const Copied::Paragraph& from) { return !from.words.empty(); });
  }

  // Without the paragraph that only the end of the selection touches.
  int lastChosen() const { return end().paragraph - takesWholeParagraphs(); }
  // From the start of one paragraph to the start of a later one: {0,0} to {2,0} means paragraphs 0
  // and 1. A selection of everything doesn't count, even where the last paragraph is empty.
  bool takesWholeParagraphs() const {
    return start().paragraph < end().paragraph && start().letter == 0 && end().letter == 0 &&
           !isEverythingSelected();
  }
  bool isEverythingSelected() const {
    return start() != end() && start() == Place{} && end() == endOf(count() - 1);
  }
  void removeSelected(bool endsList) {
    // Copies, since start() and end() answer references to places that change with the caret.
    const Place from = start(), to = end();
    if (from == to) return;
    if (takesWholeParagraphs()) {
      // The paragraph below moves up with its own level and list. join() would give its words to
      // the first paragraph, whose level and list stay.
      now.paragraphs.erase(now.paragraphs.begin() + from.paragraph, now.paragraphs.begin() + to.paragraph);
      return placeCaret(from, false);
    }
    if (endsList) at(from.paragraph).level = 0;
    join(from, to);
  }
  void join(const Place& from, const Place& to) {
    at(from.paragraph).words = at(from.paragraph).words.substr(0, static_cast<std::size_t>(from.letter)) +
                               at(to.paragraph).words.substr(static_cast<std::size_t>(to.letter));
    now.paragraphs.erase(now.paragraphs.begin() + from.paragraph + 1,
                         now.paragraphs.begin() + to.paragraph + 1);
    placeCaret(from, false);
  }

  bool isBlank(int i) const {
    // An item isn't blank, even without words.
    return !at(i).isItem() && at(i).words.find_first_not_of(L" \t") == std::wstring::npos;
  }
  int anyItemBefore(int i) const {
    do --i;
    while (i >= 0 && !at(i).isItem());
    return i;
  }
  int itemRightAbove(int i) const {
    do --i;
    while (i >= 0 && isBlank(i));
    return i >= 0 && at(i).isItem() ? i : -1;
  }
  void makeItem(int i, int above, int lastChosen) {
    int below = i + 1;
    while (below < count() && !at(below).isItem() && (isBlank(below) || below <= lastChosen)) ++below;
    const bool isAboveItem = below < count() && at(below).isItem();
    // The list comes from the item right above, or else the one right below, or else the nearest
    // one further up. The level is taken over from the first two; behind other words the item
    // begins at level 1.
    const int earlier = anyItemBefore(i), beside = above >= 0 ? above : isAboveItem ? below : earlier;
    at(i).list = beside < 0 ? newList({1}) : at(beside).list;
    at(i).level = above < 0 && !isAboveItem ? 1 : at(beside).level;
  }

  int itemBefore(int item) const {
    int before = item - 1;
    while (before >= 0 && !(at(before).isItem() && at(before).list == at(item).list)) --before;
    return before;
  }
  void demote(int i) {
    constexpr int kMostLevels = 10;
    int earlier = i - 1, later = i + 1;
    while (earlier >= 0 && !at(earlier).isItem()) --earlier;
    while (later < count() && !at(later).isItem()) ++later;
    if (!at(i).isItem()) {
      const bool isBeforeList = earlier < 0 && later < count() && at(later).level == 1;
      const int list = earlier >= 0 ? at(earlier).list : isBeforeList ? at(later).list : newList({1});
      at(i).level = 1;
      at(i).list = list;
      return;
    }
    const int before = itemBefore(i);
    // An item may be one level deeper than the one before it in its list and no more: below 1. the
    // item 2. becomes 1.1., and a second tab leaves it there.
    if (at(i).level == kMostLevels || (before >= 0 && at(before).level < at(i).level)) return;
    ++at(i).level;
    // A list that begins here and has reached the level of the item above goes on in that item's
    // list.
    if (before < 0 && earlier >= 0 && at(earlier).level == at(i).level)
      moveList(at(i).list, at(earlier).list);
  }
  void promote(int i) {
    if (at(i).level < 2) return;
    int behind = i + 1;
    while (behind < count() && !(at(behind).isItem() && at(behind).list == at(i).list)) ++behind;
    // Stays if the next item of the list is deeper, as that one would lose the item it stands
    // below.
    if (behind < count() && at(behind).level > at(i).level) return;
    --at(i).level;
  }

  void push(Action action) {
    // Has to come before the state is saved and before items go. When 1. is removed from 1., 2.,
    // 3., the next item takes over the remembered 1.
    rememberBeginnings();
    history.push(action, now);
  }

  Copied copied;
  // Not part of the state, so an id isn't given out twice after an undo.
  int lastList = -1;
  PlainHistory<State> history;
};
