#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "kxbase/string.h"

// What the host's reader answers for texts and attributes.
class KxVariant {
 public:
  KxVariant() = default;
  explicit KxVariant(const std::wstring& text) : text_(text) {}

  // False when it holds no text, which then stays as it was.
  bool getString(KxString& text) const {
    if (text_) text = *text_;
    return text_.has_value();
  }

 private:
  std::optional<std::wstring> text_;
};

// An element of an XML document. Names keep their prefixes. Where texts and elements are mixed, the text
// before the first child is the element's own, and each later piece is a child without a name.
class CVrXmlElement {
 public:
  const KxString& name() const { return name_; }
  bool text(KxVariant& value) const;
  bool attribute(const wchar_t* name, KxVariant& value) const;

  int childCount() const { return static_cast<int>(children_.size()); }
  const CVrXmlElement* childAt(int index) const;
  // The first of that name; null without one.
  const CVrXmlElement* child(const wchar_t* name) const;

 private:
  friend struct XmlElementMaker;

  KxString name_;
  std::string text_;
  std::vector<std::pair<std::string, std::string>> attributes_;
  std::vector<CVrXmlElement> children_;
};

// Reads XML documents. One with a document type of its own is refused.
class CVrUtXmlFiler {
 public:
  static CVrUtXmlFiler* createInstance() { return new CVrUtXmlFiler; }
  static void destroyInstance(CVrUtXmlFiler* filer) { delete filer; }

  bool load(const wchar_t* path);
  // Null until a file has been loaded.
  const CVrXmlElement* root() const { return root_.childAt(0); }

 private:
  CVrXmlElement root_;
};
