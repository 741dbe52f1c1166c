#include "host/kxdb/file/wrong_letters.h"

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <optional>

#include "kxdb/object.h"
#include "strings/characters.h"

namespace {

constexpr std::string_view kStart = "\n0\nKxDb";
constexpr std::string_view kDigits = "0123456789";
constexpr std::string_view kHexadecimal = "\n0123456789abcdef";
constexpr std::string_view kOfMembers = "\n0123456789-.{}\\";
constexpr std::string_view kOfClasses = "\n0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ_";
constexpr std::size_t kMostRead = 5'000'000;  // a text with more wrong places was cut or mixed up

// How many members an object of the class would be written with, all alike, before one that differs, and one
// more if it takes them all. Lists keep no null ids, and others mustn't lead to anything in an open drawing.
std::size_t soundMembers(const StoredPiece& piece) {
  constexpr std::uint64_t kNobody = std::uint64_t{1} << 62;
  const KxRxClass* record = kxrxFindKxRxClass(piece.object.className.c_str());
  if (!record || !record->isDerivedFrom(KxDbObject::desc())) return 0;
  const std::unique_ptr<KxDbObject> trial(static_cast<KxDbObject*>(record->create()));
  if (!trial) return 0;
  ObjectRecord members = piece.object.members;
  members.translate([next = kNobody](const StoredId&) mutable { return KxDbObjectId(next++); });
  const bool isTaken = members.writeTo(*trial) == Kstx::eOk;
  const std::vector<StoredValue> written = ObjectRecord(*trial).values;
  const auto same =
      std::mismatch(written.begin(), written.end(), members.values.begin(), members.values.end());
  return static_cast<std::size_t>(same.first - written.begin()) + (same.first == written.end() && isTaken);
}

bool isSound(const StoredPiece& piece) {
  return piece.isWhole && soundMembers(piece) == piece.object.members.values.size() + 1;
}

std::size_t linesOn(std::string_view text, std::size_t at, int lines) {
  for (; lines > 0 && at < text.size(); --lines) at = std::min(text.find('\n', at), text.size() - 1) + 1;
  return at;
}

std::string_view lineAt(std::string_view text, std::size_t at) {
  return text.substr(at, text.find('\n', at) - at);
}
bool isClass(std::string_view name) { return kxrxFindKxRxClass(text::fromUtf8(name).c_str()) != nullptr; }

// An object's own, or one that its members belong to: a wrong name reads like any other.
std::size_t unknownClass(std::string_view text) {
  constexpr std::string_view kClass = "\n100\n";
  if (!isClass(lineAt(text, 2))) return 0;
  for (std::size_t at = text.find(kClass); at != text.npos; at = text.find(kClass, at + 1))
    if (!isClass(lineAt(text, at + kClass.size()))) return at + 1;
  return text.npos;
}

bool hasIntactStart(std::string_view text) {
  const std::string_view name = text.starts_with("0\n") ? lineAt(text, 2) : std::string_view();
  return isClass(name) && text.substr(2 + name.size()).starts_with("\n5\n");
}

class LetterMending {
 public:
  explicit LetterMending(std::string& text) : text_(text) {}

  std::vector<StoredPiece> run() {
    std::vector<StoredPiece> changed;
    if (text_.rfind("\n0\nEND\n") == text_.npos) return changed;  // cut off, or nothing else is wrong
    std::size_t at = text_.find(kStart);
    while (at != std::string::npos && read_ < kMostRead) {
      const std::size_t start = at + 1;
      StoredPiece piece = pieceAt(start);
      if (piece.object.className == L"END") break;
      bool isRead = isSound(piece) && isInOrder(start, piece);
      if (const auto place = isRead ? std::nullopt : mend(start, piece)) {
        isRead = true;
        piece = pieceAt(start);
        if (*place >= start + piece.members.front() && *place < start + piece.end()) changed.push_back(piece);
      }
      if (isRead) last_ = piece.handle;
      at = isRead ? start + piece.end() - 1 : text_.find(kStart, start);
    }
    return changed;
  }

 private:
  struct Range {
    std::size_t from, to;
    std::string_view letters;
  };

  StoredPiece pieceAt(std::size_t start) const { return storedPiece(std::string_view(text_).substr(start)); }

  // The numbers of objects rise. That of the next one may be wrong itself.
  bool isInOrder(std::size_t start, const StoredPiece& piece) const {
    const std::size_t next = linesOn(text_, start + piece.end(), 3);
    const KxDbHandle after = std::strtoull(text_.c_str() + next, nullptr, 16);
    return piece.handle > last_ && (after <= last_ || piece.handle < after);
  }

  // Where a letter may be wrong, by how far reading came.
  std::vector<Range> suspects(std::size_t start, const StoredPiece& read) const {
    const std::string_view now(text_);
    const bool hasStart = hasIntactStart(now.substr(start));
    const Range header = hasStart ? Range{linesOn(now, start, 3), linesOn(now, start, 6), kHexadecimal}
                                  : Range{start, linesOn(now, start, 4), kOfClasses};
    if (!read.isWhole) {
      const std::size_t count = read.members.size(),
                        from = start + read.members[count - std::min<std::size_t>(count, 4)];
      return {Range{from, linesOn(now, start + read.end(), 2), kOfMembers}, header};
    }
    const std::size_t unknown = unknownClass(now.substr(start, read.end()));
    if (unknown != now.npos) return {{start + unknown, linesOn(now, start + unknown, 2), kOfClasses}};
    const std::size_t all = read.object.members.values.size(), sound = soundMembers(read);
    if (sound > all) return {header};
    // Another kind of member, or a list that says another length than it has.
    constexpr std::size_t kMost = 20;
    std::vector<Range> lengths;
    if (sound < all)
      lengths.push_back({start + read.members[sound], linesOn(now, start + read.members[sound], 1), kDigits});
    for (std::size_t i = std::min(sound + 1, all); i > 0; --i)
      if (std::holds_alternative<int>(read.object.members.values[i - 1]) && lengths.size() < kMost)
        lengths.push_back({linesOn(now, start + read.members[i - 1], 1), start + read.members[i], kDigits});
    return lengths;
  }

  // Tries each letter in each of these places, and answers which one it was.
  std::optional<std::size_t> mend(std::size_t start, const StoredPiece& read) {
    const std::vector<Range> all = suspects(start, read);
    for (const Range& range : all)
      for (std::size_t at = range.from; at < range.to; ++at) {
        const char before = text_[at];
        for (const char letter : range.letters) {
          text_[at] = letter;
          if (letter != before && read_ < kMostRead && isMended(start, range)) return at;
        }
        text_[at] = before;
      }
    return {};
  }

  bool isMended(std::size_t start, const Range& range) {
    const std::string_view rest = std::string_view(text_).substr(range.from);
    if (range.from == start && !hasIntactStart(rest)) return false;
    if (range.letters == kOfMembers && !holdsMembers(rest)) return false;
    const StoredPiece piece = pieceAt(start);
    read_ += piece.end();
    return isInOrder(start, piece) && isSound(piece);
  }

  std::string& text_;
  std::size_t read_ = 0;  // in trials
  KxDbHandle last_ = 0;
};

}  // namespace

std::vector<StoredPiece> mendLetters(std::string& text) { return LetterMending(text).run(); }
