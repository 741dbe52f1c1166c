#include "host/kxdb/wrong_letters.h"

#include <algorithm>
#include <memory>
#include <optional>

#include "kxdb/object.h"
#include "strings/characters.h"

namespace {

constexpr std::string_view kStart = "\n0\nKxDb";
constexpr std::string_view kLetters =
    "\n0123456789-.{}abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ_\\";
constexpr int kMostAttempts = 50;  // a text with more wrong places was cut or mixed up

// Whether an object of the class would be written with just these members. Lists keep no null ids, and the
// others mustn't lead to anything in an open drawing.
bool isSound(const StoredPiece& piece) {
  constexpr std::uint64_t kNobody = std::uint64_t{1} << 62;
  const KxRxClass* record = kxrxFindKxRxClass(piece.object.className.c_str());
  if (!piece.isWhole || !record || !record->isDerivedFrom(KxDbObject::desc())) return false;
  const std::unique_ptr<KxDbObject> trial(static_cast<KxDbObject*>(record->create()));
  ObjectRecord members = piece.object.members;
  members.translate([](const StoredId& reference) {
    return reference.id.isNull() ? reference.id : KxDbObjectId(reference.id.number() | kNobody);
  });
  return trial && members.writeTo(*trial) == Kstx::eOk && ObjectRecord(*trial) == members;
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

bool startsObject(std::string_view text) {
  const std::string_view name = text.starts_with("0\n") ? lineAt(text, 2) : std::string_view();
  return isClass(name) && text.substr(2 + name.size()).starts_with("\n5\n");
}

class LetterMending {
 public:
  explicit LetterMending(std::string& text) : text_(text) {}

  std::vector<StoredPiece> run() {
    std::vector<StoredPiece> changed;
    std::size_t at = text_.find(kStart);
    while (at != std::string::npos && attempts_ < kMostAttempts) {
      const std::size_t start = at + 1;
      StoredPiece piece = pieceAt(start);
      if (piece.object.className == L"END") break;
      if (const auto place = isSound(piece) ? std::nullopt : mend(start, piece)) {
        piece = pieceAt(start);
        if (*place >= start + piece.members && *place < start + piece.end) changed.push_back(piece);
      }
      const bool isDone = isSound(piece);
      if (isDone) last_ = piece.handle;
      at = isDone ? start + piece.end - 1 : text_.find(kStart, start);
    }
    return changed;
  }

 private:
  StoredPiece pieceAt(std::size_t start) const { return storedPiece(std::string_view(text_).substr(start)); }

  // Tries each letter in each place around the one where reading stopped, and answers which place it was.
  std::optional<std::size_t> mend(std::size_t start, const StoredPiece& read) {
    const std::string_view now(text_);
    std::size_t from = start + read.lastMembers, to = linesOn(now, start + read.end, 2);
    if (read.isWhole) {
      const std::size_t unknown = unknownClass(now.substr(start, read.end));
      if (unknown == now.npos) return {};
      from = start + unknown;
      to = linesOn(now, from, 2);
    }
    if (now.find('\n', to) == now.npos) return {};  // the text was cut there
    ++attempts_;
    for (std::size_t at = from; at < to; ++at) {
      const char before = text_[at];
      for (const char letter : kLetters) {
        text_[at] = letter;
        const std::string_view rest = now.substr(from);
        const bool mayBe = from == start ? startsObject(rest) : holdsMembers(rest);
        if (letter == before || !mayBe) continue;
        const StoredPiece piece = pieceAt(start);
        if (piece.handle > last_ && isSound(piece)) return at;
      }
      text_[at] = before;
    }
    return {};
  }

  std::string& text_;
  int attempts_ = 0;
  KxDbHandle last_ = 0;  // they rise
};

}  // namespace

std::vector<StoredPiece> mendLetters(std::string& text) { return LetterMending(text).run(); }
