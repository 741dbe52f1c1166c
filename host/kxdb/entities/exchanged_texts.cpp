/*
 * Files the texts exchanged for a table, kept by row and column, or the fact that there never were
 * any. An undo filer shares the object itself, while other filers get a count followed by row,
 * column and text. Outside the filer a null pointer stands for never, which is not the same as an
 * empty set of texts: one is filed as -1, the other as 0.
 */
#include "host/kxdb/entities/exchanged_texts.h"

#include <algorithm>

#include "kxdb/filer.h"
#include "kxdb/table.h"

namespace {

constexpr int kNever = -1;

// Whether a table could have shown them all, from a file that can be read.
bool areSound(const ExchangedTexts::Texts& texts) {
  constexpr int kMost = KxDbTable::kMostCells;
  if (texts.empty()) return true;
  // Places are sorted by row first, so the ends of the map give the range of rows, but columns
  // must be searched for.
  const int top = texts.begin()->first.first, bottom = texts.rbegin()->first.first;
  int left = kMost, right = 0;
  for (const auto& [place, text] : texts) {
    left = std::min(left, place.second);
    right = std::max(right, place.second);
  }
  // The limits are checked first, so the difference can't overflow, and 1LL makes the product a
  // wide one. What counts is the rectangle around the places, not the number of texts.
  return top >= 0 && left >= 0 && bottom < kMost && right < kMost &&
         (bottom - top + 1LL) * (right - left + 1) <= kMost;
}

}  // namespace

void ExchangedTexts::writeTo(KxDbDwgFiler& filer) const {
  filer.writeInt(texts ? static_cast<int>(texts->size()) : kNever);
  if (!texts) return;
  for (const auto& [place, text] : *texts) {
    filer.writeInt(place.first);
    filer.writeInt(place.second);
    filer.writeString(text);
  }
}

bool ExchangedTexts::isSame(const KxDbSharedMembers& other) const {
  const auto& exchanged = static_cast<const ExchangedTexts&>(other);
  // The cast relies on being given another ExchangedTexts.
  return this == &other || texts == exchanged.texts;
}

std::size_t ExchangedTexts::size() const {
  constexpr std::size_t kNode = 80;
  std::size_t size = 0;
  if (texts)
    for (const auto& [place, text] : *texts) size += kNode + text.size() * sizeof(wchar_t);
  return size;
}

void writeMember(KxDbDwgFiler& filer, const std::shared_ptr<const ExchangedTexts>& exchanged) {
  // Stands in for a null pointer, so that something can be written in either case.
  static const auto never = std::make_shared<const ExchangedTexts>(std::nullopt);
  const auto& written = exchanged ? exchanged : never;
  if (filer.filerType() != KxDbDwgFiler::kUndoFiler) return written->writeTo(filer);
  filer.writeBool(true);  // by which a reader sees that there is a member
  filer.writeShared(written);
}

void readMember(KxDbDwgFiler& filer, std::shared_ptr<const ExchangedTexts>& exchanged) {
  if (filer.filerType() == KxDbDwgFiler::kUndoFiler) {
    bool isThere = false;
    filer.readBool(isThere);
    exchanged = std::static_pointer_cast<const ExchangedTexts>(filer.readShared());
  } else {
    // Stays at never if no count can be read.
    int count = kNever;
    filer.readInt(count);
    ExchangedTexts::Texts texts;
    for (int i = 0; i < count && filer.filerStatus() == Kstx::eOk; ++i) {
      std::pair<int, int> place;
      KxString text;
      filer.readInt(place.first);
      filer.readInt(place.second);
      filer.readString(text);
      texts[place] = text.view();
    }
    if (!areSound(texts)) filer.setFilerStatus(Kstx::eFilerError);
    exchanged = count < 0 ? nullptr : std::make_shared<const ExchangedTexts>(std::move(texts));
  }
  if (exchanged && !exchanged->texts) exchanged.reset();
}
