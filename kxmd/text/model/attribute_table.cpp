/*
 * Owns the attributes in a list and keeps a sorted index of the same pointers, so that intern
 * finds equal ones without a walk through the list. Both must hold the same objects, and whatever
 * changes a look has to rebuild the index, which changeAll does.
 */
#include "text/model/attribute_table.h"

#include <algorithm>
#include <tuple>

#include "text/model/tolerance.h"

// The height comes last, since equal ones needn't be quite the same.
bool AttributeTable::ByLook::operator()(const TextEditorCharAttributes* a,
                                        const TextEditorCharAttributes* b) const {
  const auto look = [](const TextEditorCharAttributes& of) {
    return std::tuple(of.font().view(), of.bigFont().view(), of.charset(), of.pitchAndFamily(),
                      of.styleBits(), of.color().getRGBM(), of.verticalAlignment(), of.height());
  };
  return look(*a) < look(*b);
}

TextEditorCharAttributes* AttributeTable::add(std::unique_ptr<TextEditorCharAttributes> attributes) {
  byLook_.insert(attributes.get());
  return attributes_.append(std::move(attributes));
}

void AttributeTable::addFrom(OwnedList<TextEditorCharAttributes>& others) {
  for (const auto& other : others) byLook_.insert(other.get());
  attributes_.appendFrom(others);
}

TextEditorCharAttributes* AttributeTable::intern(std::unique_ptr<TextEditorCharAttributes> attributes) {
  // A height of 5 is searched within 10 times kTolerance on both sides. isEqual then decides, also
  // on oblique angle, tracking and width factor, which the index doesn't sort by.
  const double tolerance = 2 * kTolerance * std::max(1.0, std::abs(attributes->height()));
  TextEditorCharAttributes lowest = *attributes;
  lowest.setHeight(attributes->height() - tolerance);
  TextEditorCharAttributes highest = *attributes;
  highest.setHeight(attributes->height() + tolerance);
  const auto begin = byLook_.lower_bound(&lowest), end = byLook_.upper_bound(&highest);
  // The table owns this very object already, so the pointer lets go of it rather than delete it.
  if (std::find(begin, end, attributes.get()) != end) return attributes.release();
  const auto present = std::find_if(begin, end, [&](const auto* one) { return one->isEqual(*attributes); });
  return present != end ? *present : add(std::move(attributes));
}

template <typename Change>
void AttributeTable::changeAll(Change change) {
  // The order in the index depends on the looks, so it is emptied before they change.
  byLook_.clear();
  for (const auto& attributes : attributes_) {
    change(*attributes);
    byLook_.insert(attributes.get());
  }
}

void AttributeTable::setVerticalAlignment(int alignment) {
  changeAll([&](TextEditorCharAttributes& attributes) { attributes.setVerticalAlignment(alignment); });
}

void AttributeTable::setDefault(const TextEditorCharAttributes& look) {
  changeAll([&](TextEditorCharAttributes& attributes) {
    // Overwrites the object in place, so fragments that point to it keep their pointer.
    if (&attributes == first()) attributes = look;
  });
}

void AttributeTable::clear() {
  byLook_.clear();
  attributes_.clear();
}
