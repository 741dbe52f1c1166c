/*
 * Loads an XML file into a tree of elements and answers lookups in it. The expat parser calls back
 * at each start, end and piece of text, and the maker puts these into the innermost element on its
 * stack. Names become wide strings at once, while attributes and texts stay UTF-8 until they are
 * asked for. A load that fails leaves an empty root.
 */
#include "kxcore/xml_filer.h"

#include <expat.h>

#include <climits>

#include "platform/machine/files.h"
#include "platform/machine/machine.h"

bool CVrXmlElement::text(KxVariant& value) const {
  value = KxVariant(text::fromUtf8(text_));
  return true;
}

bool CVrXmlElement::attribute(const wchar_t* name, KxVariant& value) const {
  // Converted once, because the attributes are held in UTF-8. The value stays as it was when none
  // has this name.
  const std::string wanted = text::toUtf8(name);
  for (const auto& [key, held] : attributes_)
    if (key == wanted) {
      value = KxVariant(text::fromUtf8(held));
      return true;
    }
  return false;
}

const CVrXmlElement* CVrXmlElement::childAt(int index) const {
  return index >= 0 && index < childCount() ? &children_[static_cast<std::size_t>(index)] : nullptr;
}

// Gives the first of several with the same name. The pointer holds until the next load.
const CVrXmlElement* CVrXmlElement::child(const wchar_t* name) const {
  for (const CVrXmlElement& element : children_)
    if (element.name_ == name) return &element;
  return nullptr;
}

// Builds the elements from what the parser meets.
struct XmlElementMaker {
  // The root is on the stack as well, so 100 nested elements are accepted and the 101st stops the
  // parser.
  static constexpr std::size_t kDeepest = 100;

  explicit XmlElementMaker(CVrXmlElement& root) : parser(XML_ParserCreate(nullptr)), open{&root} {
    // The parser keeps this address for its callbacks, so the maker must not be copied or moved.
    XML_SetUserData(parser, this);
    XML_SetElementHandler(parser, begin, end);
    XML_SetCharacterDataHandler(parser, addText);
    // Any DOCTYPE ends the parsing, so a file can't declare entities of its own.
    XML_SetStartDoctypeDeclHandler(parser, refuse);
  }
  ~XmlElementMaker() { XML_ParserFree(parser); }
  XmlElementMaker(const XmlElementMaker&) = delete;
  XmlElementMaker& operator=(const XmlElementMaker&) = delete;

  bool parse(const std::string& bytes) {
    // The parser takes the length as an int, which a longer text would overflow. XML_TRUE marks
    // the last piece, so an element left open is an error.
    return bytes.size() <= INT_MAX &&
           XML_Parse(parser, bytes.data(), static_cast<int>(bytes.size()), XML_TRUE) == XML_STATUS_OK;
  }

 private:
  static XmlElementMaker& of(void* data) { return *static_cast<XmlElementMaker*>(data); }

  static void begin(void* data, const XML_Char* name, const XML_Char** attributes) {
    XmlElementMaker& maker = of(data);
    if (maker.open.size() > kDeepest) {
      XML_StopParser(maker.parser, XML_FALSE);
      return;
    }
    CVrXmlElement& element = maker.open.back()->children_.emplace_back();
    element.name_ = text::fromUtf8(name);
    // Names and values alternate, up to a null.
    for (; *attributes; attributes += 2) element.attributes_.emplace_back(attributes[0], attributes[1]);
    maker.open.push_back(&element);
  }
  // Only the last child of each is open, so that none moves while it is.
  static void end(void* data, const XML_Char*) { of(data).open.pop_back(); }
  static void addText(void* data, const XML_Char* text, int length) {
    CVrXmlElement* element = of(data).open.back();
    if (!element->children_.empty()) {
      // Text before the first child belongs to the element, later text to a nameless child. So
      // <a>x<b/>y</a> gives a the text x and two children: b, and a nameless one with y. The
      // parser may hand over one text in pieces, hence the appending.
      if (!element->children_.back().name_.isEmpty()) element->children_.emplace_back();
      element = &element->children_.back();
    }
    element->text_.append(text, static_cast<std::size_t>(length));
  }
  static void refuse(void* data, const XML_Char*, const XML_Char*, const XML_Char*, int) {
    XML_StopParser(of(data).parser, XML_FALSE);
  }

  XML_Parser parser;
  std::vector<CVrXmlElement*> open;
};

bool CVrUtXmlFiler::load(const wchar_t* path) {
  root_ = {};
  std::string bytes;
  if (Machine::current().files.read(path, bytes) != FileStatus::Ok) return false;
  if (XmlElementMaker(root_).parse(bytes)) return true;
  // Drops what was built before the error.
  root_ = {};
  return false;
}
