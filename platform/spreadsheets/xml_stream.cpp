/*
 * Feeds text to expat in pieces and passes its events to the virtual methods of a derived class.
 * take and finish go through parse, expat calls back through Calls, and names lose their namespace
 * on the way. A stop and an exception both end the parsing: guarded halts the parser, and parse
 * acts on the cause once expat has returned.
 */
#include "platform/spreadsheets/xml_stream.h"

#include <expat.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace {

constexpr char kBehindSpace = '|';

// expat joins namespace and name with the bar: "space|row" gives "row". Without a bar, rfind gives
// npos, and npos + 1 is 0, so the whole name stays.
std::string_view withoutSpace(std::string_view name) { return name.substr(name.rfind(kBehindSpace) + 1); }

}  // namespace

const char* XmlAttributes::find(std::string_view name) const {
  for (const char** attribute = all_; *attribute; attribute += 2)
    if (withoutSpace(attribute[0]) == name) return attribute[1];
  return nullptr;
}

std::string_view XmlAttributes::text(std::string_view name) const {
  const char* value = find(name);
  return value ? std::string_view(value) : std::string_view();
}

int XmlAttributes::integer(std::string_view name, int otherwise) const {
  // Sums with it stay numbers, too.
  constexpr double kMost = 1'000'000'000;
  // A fraction is cut off and a huge value held at the limit: 3.7 gives 3, and 5e12 gives
  // 1000000000.
  return static_cast<int>(std::clamp(number(name, otherwise), -kMost, kMost));
}

double XmlAttributes::number(std::string_view name, double otherwise) const {
  const std::string_view value = text(name);
  double read = 0;
  // Reads as far as the number goes, with a point in any locale: "12pt" gives 12.
  const bool isRead = std::from_chars(value.data(), value.data() + value.size(), read).ec == std::errc();
  return isRead && std::isfinite(read) ? read : otherwise;
}

bool XmlAttributes::isOn(std::string_view name, bool otherwise) const {
  const std::string_view value = text(name);
  return value.empty() ? otherwise : value == "1" || value == "true" || value == "on";
}

// What the parser calls. No exception may pass through it.
struct XmlStream::Calls {
  template <typename Call>
  static void guarded(void* data, Call call) {
    XmlStream& stream = *static_cast<XmlStream*>(data);
    // expat can still make some calls after it was told to stop.
    if (stream.isStopped_ || stream.failure_) return;
    try {
      call(stream);
    } catch (...) {
      stream.failure_ = std::current_exception();
    }
    if (stream.isStopped_ || stream.failure_) XML_StopParser(stream.parser_, XML_FALSE);
  }
  static void begin(void* data, const char* name, const char** attributes) {
    guarded(data, [&](XmlStream& stream) { stream.begin(withoutSpace(name), XmlAttributes(attributes)); });
  }
  static void end(void* data, const char* name) {
    guarded(data, [&](XmlStream& stream) { stream.end(withoutSpace(name)); });
  }
  static void addText(void* data, const char* text, int length) {
    guarded(data, [&](XmlStream& stream) { stream.addText({text, static_cast<std::size_t>(length)}); });
  }
};

XmlStream::XmlStream() : parser_(XML_ParserCreateNS(nullptr, kBehindSpace)) {
  if (!parser_) throw std::bad_alloc();
  XML_SetUserData(parser_, this);
  XML_SetElementHandler(parser_, Calls::begin, Calls::end);
  XML_SetCharacterDataHandler(parser_, Calls::addText);
}

XmlStream::~XmlStream() { XML_ParserFree(parser_); }

bool XmlStream::take(std::string_view bytes) {
  constexpr std::size_t kPiece = 1 << 16;
  for (; !isStopped_ && !bytes.empty(); bytes.remove_prefix(std::min(bytes.size(), kPiece)))
    parse(bytes.substr(0, kPiece), false);
  return !isStopped_;
}

void XmlStream::finish() {
  if (!isStopped_) parse({}, true);
}

void XmlStream::parse(std::string_view bytes, bool isLast) {
  const XML_Status status = XML_Parse(parser_, bytes.data(), static_cast<int>(bytes.size()), isLast);
  // Both checks come before that of the status, as a stopped parser reports an error of its own.
  if (failure_) std::rethrow_exception(failure_);
  if (isStopped_) return;
  taken_ += bytes.size();
  // The parser starts a tag anew with each piece of it.
  constexpr std::size_t kLongestTag = 1 << 20;
  const auto read = static_cast<std::size_t>(std::max<XML_Index>(XML_GetCurrentByteIndex(parser_), 0));
  // With 1200000 bytes taken and the parser still at byte 100, a tag is over the limit. Reading an
  // endless one again with each piece would take longer and longer.
  if (status != XML_STATUS_OK || (!isLast && taken_ > read + kLongestTag))
    throw std::runtime_error("the file is damaged");
}
