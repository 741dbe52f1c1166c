/*
 * Keeps a snapshot of the list number of every paragraph, together with the range that was copied.
 * A later paste can ask which list a copied paragraph was in, which of two lists began first, and
 * whether the text still looks as the cut left it. The snapshot also travels through a stream.
 */
#include "text/model/lists/list_origins.h"

#include <algorithm>

#include "text/model/text_editor.h"
#include "text/model/text_stream.h"

ListOrigins::ListOrigins(const TextEditor& editor, int first, int end)
    : first_(first), end_(end), areWhole_(editor.selectsWholeParagraphs()) {
  for (const auto& paragraph : editor.paragraphs()) lists_.push_back(paragraph->listState.list);
}

int ListOrigins::listOf(int copied) const {
  return copied >= 0 && copied < end_ - first_ ? lists_[first_ + copied] : ListNumberingState::kNoList;
}

// With lists 4, 4, 7, list 4 began before 7. A list that isn't in the snapshot gives false.
bool ListOrigins::beganBefore(int list, int other) const {
  const auto first = std::find(lists_.begin(), lists_.end(), list);
  return std::find(first, lists_.end(), other) != lists_.end() &&
         std::find(lists_.begin(), first, other) == first;
}

// Takes the copied range out of the snapshot and compares the rest with the text's present list
// numbers.
bool ListOrigins::haveLeft(const TextEditor& editor, int paragraph) const {
  if (!areWhole_ || paragraph != first_) return false;
  std::vector<int> left = lists_;
  left.erase(left.begin() + first_, left.begin() + end_);
  return left == ListOrigins(editor, 0, 0).lists_;
}

void ListOrigins::writeToStream(TextStreamWriter& stream) const {
  if (std::all_of(lists_.begin() + first_, lists_.begin() + end_,
                  [](int list) { return list == ListNumberingState::kNoList; }))
    return;
  stream.i32(first_);
  stream.i32(end_);
  stream.u8(areWhole_);
  stream.u32(static_cast<std::uint32_t>(lists_.size()));
  for (const int list : lists_) stream.i32(list);
}

// Appends to the lists, so it needs an empty object. A stream that is cut off or a range that
// doesn't fit the lists leaves nothing known.
void ListOrigins::readFromStream(TextStreamReader& stream) {
  first_ = stream.i32();
  end_ = stream.i32();
  areWhole_ = stream.u8() != 0;
  for (std::uint32_t count = stream.u32(); count > 0 && !stream.isCutOff(); --count)
    lists_.push_back(stream.i32());
  if (stream.isCutOff() || first_ < 0 || end_ < first_ || end_ > std::ssize(lists_)) *this = {};
}
