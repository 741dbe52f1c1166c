#pragma once

#include <exception>
#include <string>
#include <string_view>

struct XML_ParserStruct;

// Attributes of an element, by their names without a prefix.
class XmlAttributes {
 public:
  explicit XmlAttributes(const char** all) : all_(all) {}

  bool has(std::string_view name) const { return find(name) != nullptr; }
  std::string_view text(std::string_view name) const;
  int integer(std::string_view name, int otherwise) const;
  double number(std::string_view name, double otherwise) const;
  // Also for an attribute that says no more than that it is there, when that means "yes".
  bool isOn(std::string_view name, bool otherwise = false) const;

 private:
  const char* find(std::string_view name) const;

  const char** all_;
};

// Takes a text of elements as it comes, and keeps none of it. Names come without a prefix. A text that is
// damaged is an exception.
class XmlStream {
 public:
  XmlStream();
  XmlStream(const XmlStream&) = delete;
  XmlStream& operator=(const XmlStream&) = delete;
  virtual ~XmlStream();

  // Answers false when nothing more is wanted.
  bool take(std::string_view bytes);
  void finish();

 protected:
  virtual void begin(std::string_view name, const XmlAttributes& attributes) = 0;
  virtual void end(std::string_view) {}
  virtual void addText(std::string_view) {}
  void stop() { isStopped_ = true; }

 private:
  struct Calls;

  void parse(std::string_view bytes, bool isLast);

  XML_ParserStruct* const parser_;
  std::size_t taken_ = 0;
  bool isStopped_ = false;
  std::exception_ptr failure_;
};
