#pragma once

#include "access/leading_number.h"
#include "kxcore/xml_filer.h"

// Attributes of an XML spreadsheet's elements. What isn't there leaves the value as it was.
inline bool readText(const CVrXmlElement& element, const wchar_t* name, KxString& value) {
  KxVariant held;
  return element.attribute(name, held) && held.getString(value);
}

inline int integerAt(const CVrXmlElement& element, const wchar_t* name, int otherwise = 0) {
  KxString text;
  return readText(element, name, text) ? leadingNumber(text) : otherwise;
}

inline KxString ownText(const CVrXmlElement& element) {
  KxVariant held;
  KxString text;
  if (element.text(held)) held.getString(text);
  return text;
}

// The reader for as long as it is needed.
class XmlFile {
 public:
  XmlFile() : filer_(CVrUtXmlFiler::createInstance()) {}
  ~XmlFile() { CVrUtXmlFiler::destroyInstance(filer_); }
  XmlFile(const XmlFile&) = delete;
  XmlFile& operator=(const XmlFile&) = delete;

  // Null when the file can't be read.
  const CVrXmlElement* load(const KxString& path) { return filer_->load(path) ? filer_->root() : nullptr; }

 private:
  CVrUtXmlFiler* const filer_;
};
