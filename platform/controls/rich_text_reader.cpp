/*
 * Turns the bytes of rich text into a RichText in one pass, with a stack of groups in which a new
 * group starts as a copy of the one around it. Plain bytes gather in bytes_ and are decoded
 * together, so finishBytes has to run before the group, font or character set they belong to
 * changes. Decoded text goes through add, which sends it to the result, a font's name or the color
 * table, depending on the use of the current group. Words and symbols change that group or add
 * characters of their own.
 */
#include <algorithm>
#include <vector>

#include "platform/controls/rich_text.h"
#include "platform/controls/rich_text_codes.h"
#include "platform/strings/code_page.h"
#include "strings/hex.h"

namespace {

// A group that would go deeper makes the whole read give none.
constexpr std::size_t kMostGroups = 500;  // within each other
// Numbers are capped here after each digit, so the next step yields at most 100,000,009, which
// still fits an int.
constexpr int kMostNumber = 10'000'000;

// A group in which one of these words appears is skipped from there on, with the groups inside it.
constexpr std::string_view kSkippedGroups[] = {"stylesheet", "info",    "pict",    "object",  "header",
                                               "headerl",    "headerr", "headerf", "footer",  "footerl",
                                               "footerr",    "footerf", "shprslt", "filetbl", "annotation"};

struct Font {
  std::wstring name;
  std::optional<int> charset;  // that of the document when none is named
  int pitch = 0;
};

struct Group {
  // Decides where add puts text and which words follow obeys. Inner groups inherit it.
  enum Use { Text, Fonts, Colors, Skipped };

  Use use = Text;
  CHARFORMAT2W format;
  std::optional<int> charset = {};
  bool isHidden = false;
  bool isDeleted = false;  // by somebody whose changes are marked
  // Set at shpinst and inherited, so that shptxt is recognized in a group further inside.
  bool isShape = false;
  std::optional<std::size_t> asideStart = {};  // of a note or a box, which comes in brackets at its place
  int replacedByUnicode = 1;  // how many characters stand behind a \u for those who don't know it
};

bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool isDigit(char c) { return c >= '0' && c <= '9'; }

class Reader {
 public:
  Reader(std::string_view source, const CHARFORMAT2W& initial) : rest_(source), plain_{.format = initial} {}

  // Text that breaks off early still gives what was read so far. The loop tests at its end because
  // no group is open before the first brace is taken.
  std::optional<RichText> read() {
    if (!rest_.starts_with("{\\rtf")) return {};
    do {
      if (!readNext()) return {};
    } while (!groups_.empty() && !rest_.empty());
    finishBytes();
    // The last break only ends the text's last paragraph.
    const std::size_t size = text_.size();
    if (text_.text().ends_with(L'\r')) text_.replace(size - 1, size, L"", {});
    return std::move(text_);
  }

 private:
  Group& group() { return groups_.back(); }

  char take() {
    const char c = rest_.front();
    rest_.remove_prefix(1);
    return c;
  }

  bool readNext() {
    const char c = take();
    switch (c) {
      case '{':
        finishBytes();
        skip_ = 0;
        if (groups_.size() == kMostGroups) return false;
        groups_.push_back(groups_.empty() ? plain_ : Group(group()));
        // The aside belongs to the group that began it. An inherited start would make an inner
        // group close the brackets too early.
        group().asideStart.reset();
        return true;
      case '}':
        endGroup();
        return true;
      case '\\':
        readControl();
        return true;
      // Line breaks in the source mean nothing, and bytes_ stays as it is, so a character of two
      // bytes may be split by one.
      case '\0':
      case '\r':
      case '\n':
        return true;
      default:
        addByte(c);
        return true;
    }
  }

  void endGroup() {
    // The waiting bytes need this group's format and character set, so they are finished before it
    // is popped.
    finishBytes();
    skip_ = 0;
    const bool isFont = group().use == Group::Fonts;
    if (group().asideStart) endAside(*group().asideStart);
    groups_.pop_back();
    // The group around is Text only when the font table itself closes; after a single font's group
    // it is still Fonts. \deff usually stands before the table, so its font can't be looked up
    // earlier.
    if (isFont && !groups_.empty() && group().use == Group::Text) useDefaultFont();
  }

  // Expects bytes_ to be finished, as the aside starts at the present end of the text. In hidden
  // or deleted text the aside is skipped and gets no brackets.
  void startAside() {
    const bool isShown = !group().isHidden && !group().isDeleted;
    group().use = isShown ? Group::Text : Group::Skipped;
    group().isShape = false;
    group().format = plain_.format;
    if (isShown) group().asideStart = text_.size();
  }

  // Trims blanks at both ends and adds brackets. With "\r Note\r" at 10, first is 2 and last is 5:
  // the characters from 16 become ")", then those from 10 to 12 become " (". The tail goes first
  // because a change at the front would move it.
  void endAside(std::size_t start) {
    const std::wstring_view aside = std::wstring_view(text_.text()).substr(start);
    const std::size_t first = aside.find_first_not_of(L" \t\r"), last = aside.find_last_not_of(L" \t\r");
    if (first == aside.npos) return text_.replace(start, text_.size(), L"", {});
    text_.replace(start + last + 1, text_.size(), L")", plain_.format);
    text_.replace(start, start + first, L" (", plain_.format);
  }

  // For text that names none.
  void useDefaultFont() {
    // plain_ gets the font for every later \plain; the open group copied plain_ before the font
    // was known and needs it separately.
    setFont(plain_, defaultFont_);
    setFont(group(), defaultFont_);
  }

  void readControl() {
    if (rest_.empty()) return;
    if (isLetter(rest_.front())) return readWord();
    const char symbol = take();
    switch (symbol) {
      case '\'': {
        const auto byte = text::fromHex(rest_.substr(0, 2));
        // Both characters are used up even if they aren't a hex number; near the end of the source
        // there may be fewer.
        rest_.remove_prefix(std::min<std::size_t>(2, rest_.size()));
        if (byte && !byte->empty()) addByte(byte->front());
        return;
      }
      case '*':  // only for those who know what follows
        group().use = Group::Skipped;
        return;
      case '~':
        return addCharacter(L'\u00A0');
      case '_':
        return addCharacter(L'\u2011');
      case '\t':
        return addCharacter(L'\t');
      // A backslash before a line break is a paragraph's break, unlike a bare line break.
      case '\r':
      case '\n':
        return addCharacter(L'\r');
      case '\\':
      case '{':
      case '}':
        return addByte(symbol);
      default:
        return;
    }
  }

  // Takes letters, a number with an optional minus, and one space that belongs to the word. "\fs24
  // Hi" gives "fs", 24 and leaves "Hi"; a second space would be text. Without digits the number
  // stays empty, which differs from 0: \b turns bold on, \b0 off.
  void readWord() {
    const auto end = std::find_if_not(rest_.begin(), rest_.end(), isLetter);
    const std::string_view word(rest_.begin(), end);
    rest_.remove_prefix(word.size());
    std::optional<int> number;
    const bool isNegative = rest_.starts_with('-');
    if (isNegative) rest_.remove_prefix(1);
    while (!rest_.empty() && isDigit(rest_.front()))
      number = std::min(number.value_or(0) * 10 + (take() - '0'), kMostNumber);
    if (isNegative && number) number = -*number;
    if (rest_.starts_with(' ')) rest_.remove_prefix(1);
    // Raw data of that many bytes follows. It may contain braces and backslashes, so it is passed
    // over before anything interprets it, also in skipped groups.
    if (word == "bin")
      return rest_.remove_prefix(
          std::min(static_cast<std::size_t>(std::max(0, number.value_or(0))), rest_.size()));
    // Skipped groups ignore words except the two that lead to a shape's text. The shape's group is
    // often marked with \* and so is already skipped when its word is read.
    if (group().use != Group::Skipped) return follow(word, number);
    // Shapes of a group stand within the group's own.
    if (word == "shpinst" && groups_.size() > 1 && groups_[groups_.size() - 2].use == Group::Text)
      group().isShape = true;
    if (word == "shptxt" && group().isShape) startAside();
  }

  void follow(std::string_view word, std::optional<int> number) {
    const auto* sign = std::find_if(std::begin(kRichTextSigns), std::end(kRichTextSigns),
                                    [&](const RichTextSign& s) { return s.word == word; });
    if (sign != std::end(kRichTextSigns)) return addCharacter(sign->character);
    // The word may change how bytes are decoded or where they go, so those before it are finished
    // first. Signs have returned already, since addCharacter does this itself.
    finishBytes();
    // Numbers above 32767 are usually written as negative ones; the cast wraps them, so -10179
    // becomes 0xD83D.
    if (word == "u") return addUnit(static_cast<char16_t>(number.value_or(0)));
    if (word == "uc") group().replacedByUnicode = std::clamp(number.value_or(1), 0, 100);
    if (word == "ansicpg") documentPage_ = text::codePageNumbered(number.value_or(0));
    if (word == "deff") defaultFont_ = number.value_or(0);
    if (word == "fonttbl") group().use = Group::Fonts;
    if (word == "colortbl") group().use = Group::Colors;
    if (word == "footnote" && group().use == Group::Text) startAside();
    // The use changes before the three calls below, so the word that opens a skipped group has no
    // further effect, and \f names a font inside the table but chooses one in text.
    if (std::find(std::begin(kSkippedGroups), std::end(kSkippedGroups), word) != std::end(kSkippedGroups))
      group().use = Group::Skipped;
    if (group().use == Group::Fonts) describeFont(word, number.value_or(0));
    if (group().use == Group::Colors) describeColor(word, number.value_or(0));
    if (group().use == Group::Text) changeFormat(word, number);
  }

  void describeFont(std::string_view word, int number) {
    // Entries of a map don't move when others are added, so font_ stays valid.
    if (word == "f") font_ = &fonts_[number];
    if (word == "fcharset" && font_) font_->charset = number;
    if (word == "fprq" && font_) font_->pitch = number;
  }

  void describeColor(std::string_view word, int number) {
    // The value replaces one part of color_ and leaves the other two; add stores the color at its
    // semicolon.
    const auto value = static_cast<unsigned>(std::clamp(number, 0, 255));
    if (word == "red") color_ = (color_ & ~RGB(255, 0, 0)) | RGB(value, 0, 0);
    if (word == "green") color_ = (color_ & ~RGB(0, 255, 0)) | RGB(0, value, 0);
    if (word == "blue") color_ = (color_ & ~RGB(0, 0, 255)) | RGB(0, 0, value);
  }

  void changeFormat(std::string_view word, std::optional<int> number) {
    CHARFORMAT2W& format = group().format;
    const auto setEffect = [&](DWORD effect, bool on) {
      format.dwEffects = on ? format.dwEffects | effect : format.dwEffects & ~effect;
    };
    // A missing number also differs from 0, so a bare word turns its effect on.
    const bool isOn = number != 0;
    if (word == "plain") {
      format = plain_.format;
      group().charset = plain_.charset;
      group().isHidden = group().isDeleted = false;
    }
    if (word == "v") group().isHidden = isOn;
    if (word == "deleted") group().isDeleted = isOn;
    if (word == "b") setEffect(CFE_BOLD, isOn);
    if (word == "i") setEffect(CFE_ITALIC, isOn);
    if (word == "strike" || word == "striked") setEffect(CFE_STRIKEOUT, isOn);
    if (word == "ulnone") setEffect(CFE_UNDERLINE, false);
    for (const std::string_view line : {"ul", "uld", "uldb", "uldash", "ulw", "ulwave", "ulth"})
      if (word == line) setEffect(CFE_UNDERLINE, isOn);
    const auto setScript = [&](DWORD script) {
      // This mask covers superscript and subscript, so one takes the place of the other. A script
      // of 0 then leaves neither.
      setEffect(CFM_SUPERSCRIPT, false);
      setEffect(script, true);
    };
    // Some programs say by how much instead.
    if (word == "super" || word == "up") setScript(isOn ? CFE_SUPERSCRIPT : 0);
    if (word == "sub" || word == "dn") setScript(isOn ? CFE_SUBSCRIPT : 0);
    if (word == "nosupersub") setScript(0);
    // The word counts half points and yHeight twentieths of a point: \fs24 gives 240, which is 12
    // points.
    if (word == "fs" && number > 0) format.yHeight = *number * 10;
    if (word == "cf") {
      const auto color = static_cast<std::size_t>(std::max(0, number.value_or(0)));
      // A color that the table lacks becomes black.
      format.crTextColor = color < colors_.size() ? colors_[color] : 0;
    }
    if (word == "f") setFont(group(), number.value_or(0));
  }

  // An unknown number leaves the group as it was.
  void setFont(Group& group, int number) const {
    const auto known = fonts_.find(number);
    if (known == fonts_.end()) return;
    CHARFORMAT2W& format = group.format;
    group.charset = known->second.charset;
    // copy writes no terminator, so the zeros end a short name, and the last one remains behind a
    // name cut to fit.
    std::fill(std::begin(format.szFaceName), std::end(format.szFaceName), L'\0');
    known->second.name.copy(format.szFaceName, LF_FACESIZE - 1);
    format.bCharSet = static_cast<BYTE>(known->second.charset.value_or(0));
    format.bPitchAndFamily = static_cast<BYTE>(known->second.pitch);
  }

  bool isReplaced() { return skip_ > 0 && skip_-- > 0; }

  void addByte(char byte) {
    if (groups_.empty() || group().use == Group::Skipped || isReplaced()) return;
    bytes_ += byte;
  }

  void addCharacter(wchar_t character) {
    // A sign or symbol counts as one replaced character, just as a byte does.
    if (isReplaced()) return;
    finishBytes();
    add(std::wstring_view(&character, 1));
  }

  // Characters beyond the first 65536 come as two.
  void addUnit(char16_t unit) {
    // The character is known here, so the ones given for other readers are passed over.
    skip_ = group().replacedByUnicode;
    constexpr unsigned kHigh = 0xD800, kLow = 0xDC00, kEnd = 0xE000;
    if (unit >= kHigh && unit < kLow) {
      // The first half waits for the second; the replaced characters between them don't disturb
      // it.
      highUnit_ = unit;
      return;
    }
    unsigned character = unit;
    if (unit >= kLow && unit < kEnd) {
      if (!highUnit_) return;
      // 0xD83D and 0xDE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600. A second half without a first
      // is dropped above.
      character = 0x10000 + ((highUnit_ - kHigh) << 10) + (unit - kLow);
    }
    highUnit_ = 0;
    const auto wide = static_cast<wchar_t>(character);
    if (wide) add(std::wstring_view(&wide, 1));
  }

  void finishBytes() {
    if (bytes_.empty()) return;
    const bool isFont = group().use == Group::Fonts;
    // A font's name is decoded by the charset of the font being described, other bytes by that of
    // their group. Without one the document's page applies.
    const std::optional<int> charset = !isFont ? group().charset : font_ ? font_->charset : std::nullopt;
    const std::string bytes = std::exchange(bytes_, {});
    add(text::fromCodePage(bytes, charset ? text::codePageOfCharset(*charset) : documentPage_.c_str()));
  }

  void add(std::wstring_view text) {
    switch (group().use) {
      case Group::Text:
        if (!group().isHidden && !group().isDeleted) text_.append(text, group().format);
        return;
      case Group::Fonts:
        if (font_) font_->name += text.substr(0, text.find(L';'));
        return;
      case Group::Colors:
        // A semicolon ends a color, and one with no parts before it is 0. ";\red255;" therefore
        // gives black as color 0 and red as color 1.
        for (const wchar_t c : text)
          if (c == L';') colors_.push_back(std::exchange(color_, 0));
        return;
      case Group::Skipped:
        return;
    }
  }

  // Only a view, so the source has to outlive the reader.
  std::string_view rest_;
  Group plain_;  // how text looks that nothing is said of
  RichText text_;
  std::vector<Group> groups_;
  std::map<int, Font> fonts_;
  int defaultFont_ = -1;
  std::string documentPage_ = text::codePageNumbered(1252);
  Font* font_ = nullptr;  // that is being described
  std::vector<COLORREF> colors_;
  COLORREF color_ = 0;
  std::string bytes_;  // of characters that aren't complete yet
  int skip_ = 0;
  char16_t highUnit_ = 0;
};

}  // namespace

std::optional<RichText> readRichText(std::string_view source, const CHARFORMAT2W& initial) {
  return Reader(source, initial).read();
}
