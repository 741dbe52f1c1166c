/*
 * Compares the English text files with the C++ sources they translate. The sources are cut into
 * tokens, and each string found there becomes a Literal, with the five-digit number that stood
 * before it as its id. The tests then look the literals up in what readTexts returns: by id for
 * the module, by the text itself for the host and platform folders. Further tests look for Chinese
 * left in the translations, match the options of prompts with keyword lists, and check which lines
 * readTexts refuses.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include "host/kxcore/keywords.h"
#include "host/resources/resources.h"
#include "host/resources/texts.h"
#include "strings/characters.h"
#include "tests/support/module.h"

namespace {

// A text as it stands in a source file, with its id if there is one before it.
struct Literal {
  // The id stays empty if no number stood before the text. The text has lost its quotes but keeps
  // its escapes, so it needs unescaped() before it is compared; the place is the path of the file.
  std::string id, text, place;
};

// The range starts at the CJK punctuation and takes in the full-width forms, so a full-width comma
// (U+FF0C) counts too. Accented letters and curly quotes such as U+201C lie below it and may stand
// in English texts.
bool hasChinese(std::string_view utf8) {
  const std::wstring text = text::fromUtf8(utf8);
  return std::any_of(text.begin(), text.end(), [](wchar_t c) { return c >= 0x3000 && c < 0xFFEF; });
}

// Where what begins at a place of a source file ends: a comment, a quoted text, a word, a single character.
std::size_t endOfToken(const std::string& source, std::size_t at) {
  const char first = source[at];
  // The line break is left out of the comment. On a last line without one, find gives npos, which
  // min turns into the end of the source.
  if (source.compare(at, 2, "//") == 0) return std::min(source.find('\n', at), source.size());
  std::size_t end = at + 1;
  if (first == '"' || first == '\'') {
    while (end < source.size() && source[end] != first) end += source[end] == '\\' ? 2 : 1;
    // A backslash moves on by two, so an escaped quote doesn't end the text. That step can pass
    // the end of the source, hence the min.
    return std::min(end + 1, source.size());
  }
  const bool isNumber = std::isdigit(static_cast<unsigned char>(first));
  const auto isWord = [&](std::size_t i) {
    // In 1'000 the quote belongs to the number. Taken for the start of a character, it would
    // swallow the code up to the next single quote.
    return std::isalnum(static_cast<unsigned char>(source[i])) || (isNumber && source[i] == '\'');
  };
  while (isWord(at) && end < source.size() && isWord(end)) ++end;
  return end;
}

// Texts side by side are one. Two ids that a condition chooses from have the same text.
void collectLiterals(const std::filesystem::path& file, std::vector<Literal>& all) {
  std::stringstream contents;
  contents << std::ifstream(file).rdbuf();
  const std::string source = contents.str();
  std::string before;
  std::vector<std::string> ids;
  bool isText = false;
  for (std::size_t at = 0, end = 0; at < source.size(); at = end) {
    end = endOfToken(source, at);
    const std::string token = source.substr(at, end - at);
    // Skipped before isText and before are touched, so two texts still count as side by side with
    // line breaks, a comment or the prefix L between them.
    if (std::isspace(static_cast<unsigned char>(token[0])) || token.starts_with("//") || token == "L")
      continue;
    const bool wasText = std::exchange(isText, token[0] == '"');
    if (isText && wasText) {
      all.back().text += token.substr(1, token.size() - 2);
    } else if (isText) {
      // A text without a number still has to be recorded once, so the loop below gets one empty
      // id.
      if (ids.empty()) ids.emplace_back();
      for (const std::string& id : std::exchange(ids, {}))
        all.push_back({id, token.substr(1, token.size() - 2), file.string()});
    } else if (token.size() == 5 && std::isdigit(static_cast<unsigned char>(token[0]))) {
      // In "c ? 30001 : 30002, L"x"" the first number follows "?" and starts a new list; the
      // second follows ":" and joins it. The text is then recorded under both ids.
      if (before != ":") ids.clear();
      ids.push_back(token);
    } else if (token != "," && token != "." && token != "=" && token != ":" && before != ".") {
      // "30001, .text = L"x"" keeps its id, as the word after the dot is let through. In "30001,
      // name, L"x"" the word has no dot before it, so the id is dropped.
      ids.clear();  // between them stands at most the name of a member
    }
    before = token;
  }
}

std::vector<Literal> literalsOf(std::initializer_list<const char*> folders) {
  std::vector<Literal> all;
  // Made canonical first, so that the steps upwards start from the real folder even if the path to
  // it goes through a link.
  const std::filesystem::path root = std::filesystem::canonical(englishFolder()) / "../../..";
  for (const char* folder : folders)
    for (const auto& file : std::filesystem::recursive_directory_iterator(root / folder))
      if (file.path().extension() == ".cpp" || file.path().extension() == ".h")
        collectLiterals(file.path(), all);
  return all;
}

// Turns \n, \t and \r into the characters they stand for; after any other backslash the next
// character stands for itself, as in \" and \\. A backslash at the very end is kept.
std::string unescaped(const std::string& text) {
  std::string plain;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const bool isEscaped = text[i] == '\\' && i + 1 < text.size();
    const char c = isEscaped ? text[++i] : text[i];
    plain += !isEscaped ? c : c == 'n' ? '\n' : c == 't' ? '\t' : c == 'r' ? '\r' : c;
  }
  return plain;
}

// What a translation must keep: the codes in their order, the line break at the start and the blanks at the
// end.
std::string frameOf(const std::string& text) {
  // The first branch takes printf codes such as %.2f, %ls and %%, the second numbered places such
  // as %1. "\nArea %.2f of %ls: " thus has a frame of the line break, "%.2f%ls" and one blank.
  static const std::regex code(R"(%[-+#0]*[\d.*]*l*[a-zA-Z%]|%\d)");
  std::string frame = text.starts_with('\n') ? "\n" : "";
  for (std::sregex_iterator at(text.begin(), text.end(), code), end; at != end; ++at) frame += at->str();
  // In a text of blanks alone nothing is found, and npos + 1 is 0, so the whole text counts as its
  // end.
  return frame + text.substr(text.find_last_not_of(" \n") + 1);
}

class English : public testing::Test {
 protected:
  const Texts texts = readTexts(englishFolder());
};

// Looks up each numbered text and compares its frame with that of the translation. The source side
// is unescaped first, because readTexts has already done that for its own. Chinese without an id
// fails, except under /online/.
TEST_F(English, HasEachTextOfTheModuleWithItsCodes) {
  int count = 0;
  for (const Literal& literal : literalsOf({"kxmd"})) {
    if (literal.id.empty()) {
      const bool isSent = literal.place.find("/online/") != std::string::npos;
      EXPECT_TRUE(isSent || !hasChinese(literal.text)) << literal.place << " has no id: " << literal.text;
      continue;
    }
    ++count;
    const auto found = texts.byId.find(static_cast<UINT>(std::stoul(literal.id)));
    if (found == texts.byId.end()) {
      ADD_FAILURE() << "missing: " << literal.id << " \"" << literal.text << "\" of " << literal.place;
      continue;
    }
    const std::string english = text::toUtf8(found->second);
    EXPECT_EQ(frameOf(english), frameOf(unescaped(literal.text))) << literal.id << " " << english;
  }
  // Without a lower bound the test would pass if the scanner found no ids.
  EXPECT_GT(count, 900);
}

TEST_F(English, HasEachCaptionOfTheStandIn) {
  for (const Literal& literal : literalsOf({"host", "platform"})) {
    const bool isOfFiles = literal.place.find("/spreadsheets/") != std::string::npos;
    EXPECT_TRUE(isOfFiles || !hasChinese(literal.text) ||
                texts.captions.contains(text::fromUtf8(unescaped(literal.text))))
        << "missing: \"" << literal.text << "\" of " << literal.place;
  }
}

// Only the translations are checked. The keys of the captions are the texts to be translated and
// may be Chinese.
TEST_F(English, IsAllEnglish) {
  for (const auto& [id, text] : texts.byId) EXPECT_FALSE(hasChinese(text::toUtf8(text))) << id;
  for (const auto& [caption, text] : texts.captions)
    EXPECT_FALSE(hasChinese(text::toUtf8(text))) << text::toUtf8(caption);
}

// Whole or by its capitals, each option that a prompt shows is another keyword of one list.
TEST_F(English, KeywordsAreWhatThePromptsShow) {
  // True if every option is found in the list both whole and by its capitals, at the same
  // position, and no two options share a position.
  const auto answers = [](const std::wstring& list, const std::vector<std::wstring>& options) {
    const Keywords keywords(list);
    std::set<std::size_t> found;
    for (const std::wstring& option : options) {
      // Keeps capitals and whatever has no upper case, such as digits: "eXit" gives "X" and
      // "2Points" gives "2P".
      std::wstring capitals;
      for (const wchar_t c : option)
        if (!text::isUpper(text::toUpper(c)) || text::isUpper(c)) capitals += c;
      const auto whole = keywords.find(option);
      if (!whole || whole != keywords.find(capitals) || !found.insert(*whole).second) return false;
    }
    return true;
  };
  int count = 0;
  for (const auto& [id, text] : texts.byId) {
    std::wsmatch brackets;
    // Needs a slash between the brackets, so [Yes/No] is taken as options and a single word in
    // brackets is not.
    static const std::wregex options(L"\\[([^\\]]*/[^\\]]*)\\]");
    if (!std::regex_search(text, brackets, options)) continue;
    std::vector<std::wstring> shown;
    std::wstringstream list(brackets[1]);
    for (std::wstring option; std::getline(list, option, L'/');) shown.push_back(option);
    ++count;
    // Nothing here links a prompt to its list, so one matching list anywhere is enough. Texts
    // containing " _" are the ones tried as lists.
    EXPECT_TRUE(std::any_of(texts.byId.begin(), texts.byId.end(),
                            [&](const auto& known) {
                              return known.second.find(L" _") != std::wstring::npos &&
                                     answers(known.second, shown);
                            }))
        << id << text::toUtf8(text);
  }
  EXPECT_GT(count, 30);
}

TEST(TextFiles, NameTheLineThatCannotBeUsed) {
  const std::filesystem::path folder = testing::TempDir() + "texts" + std::to_string(getpid());
  std::filesystem::create_directories(folder);
  for (const char* line :
       {"30001 \"open", "30001", "\"a\" \"b\" \"c\"", "text", "1 \"again\"", "123456 \"a\""}) {
    std::ofstream(folder / "a.txt") << "# about\n1 \"one \\\"1\\\"\\n\"\n\n" << line << "\n";
    try {
      readTexts(folder);
      ADD_FAILURE() << line;
    } catch (const std::runtime_error& error) {
      EXPECT_NE(std::string(error.what()).find("a.txt:4"), std::string::npos) << error.what();
    }
  }
  // The stream is a temporary and closes at the end of the statement, so the file is complete
  // before it is read.
  std::ofstream(folder / "a.txt") << "1 \"one \\\"1\\\"\\n\"\n\"\xE6\x98\xAF\" \"Yes\"\n";
  const Texts texts = readTexts(folder);
  EXPECT_EQ(texts.byId, (std::map<UINT, std::wstring>{{1, L"one \"1\"\n"}}));
  EXPECT_EQ(texts.captions, (std::map<std::wstring, std::wstring>{{L"是", L"Yes"}}));
  std::filesystem::remove_all(folder);
}

}  // namespace
