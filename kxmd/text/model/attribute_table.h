#pragma once

#include <set>

#include "text/model/char_attributes.h"
#include "text/model/owned_list.h"

// All attributes that the fragments of a text share. The first ones are the text's default.
class AttributeTable {
 public:
  bool isEmpty() const { return attributes_.isEmpty(); }
  TextEditorCharAttributes* first() const { return attributes_.at(0); }
  TextEditorCharAttributes* add(std::unique_ptr<TextEditorCharAttributes> attributes);
  void addFrom(OwnedList<TextEditorCharAttributes>& others);
  // Equal attributes that are here already, or the given ones, which then are.
  TextEditorCharAttributes* intern(std::unique_ptr<TextEditorCharAttributes> attributes);
  // Of all attributes: stacks stand alike in the whole text.
  void setVerticalAlignment(int alignment);
  // Gives the text's default, and with it every character that has it, another look.
  void setDefault(const TextEditorCharAttributes& look);
  void clear();

 private:
  template <typename Change>
  void changeAll(Change change);

  struct ByLook {
    bool operator()(const TextEditorCharAttributes* a, const TextEditorCharAttributes* b) const;
  };

  OwnedList<TextEditorCharAttributes> attributes_;
  std::multiset<TextEditorCharAttributes*, ByLook> byLook_;
};
