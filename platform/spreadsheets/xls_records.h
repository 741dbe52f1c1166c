#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// How an ".xls" file holds its texts: in the code page that it names, or by itself.
struct XlsTexts {
  bool areUnicode = true;
  std::string codePage = "windows-1252";
};

// One record, read from its start to its end. Reading beyond it is an exception.
class XlsRecord {
 public:
  int type = 0;

  void add(std::string_view piece);
  void clear();
  void moveTo(std::size_t place) { at_ = place; }
  std::size_t rest() const { return bytes_.size() - std::min(at_, bytes_.size()); }

  std::uint8_t byte() { return number<std::uint8_t>(); }
  std::uint16_t word() { return number<std::uint16_t>(); }
  std::uint32_t twoWords() { return number<std::uint32_t>(); }
  double real() { return number<double>(); }
  // With so many letters.
  std::wstring text(std::size_t letters, const XlsTexts& texts);

 private:
  template <typename Number>
  Number number();
  std::string_view take(std::size_t size);

  std::string bytes_;
  std::vector<std::size_t> pieces_;  // where the later ones start
  std::size_t at_ = 0;
};

// The records of a file, each with what continues it.
class XlsRecords {
 public:
  explicit XlsRecords(std::string_view bytes) : bytes_(bytes) {}

  // Answers false behind the last one.
  bool next(XlsRecord& record);
  void moveTo(std::size_t place) { at_ = place; }

 private:
  // Of the record at that place; none behind the end.
  std::string_view piece(std::size_t place, int& type) const;

  const std::string_view bytes_;
  std::size_t at_ = 0;
};
