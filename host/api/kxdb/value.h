#pragma once

#include <cstdint>
#include <variant>

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/string.h"
#include "kxdb/imp_date.h"
#include "kxdb/object_id.h"

// A value whose type its holder doesn't fix, with its unit and the format that it is shown in.
class KxValue {
 public:
  enum DataType {
    kUnknown = 0,
    kInteger = 1,
    kReal = 2,
    kText = 4,
    kDate = 8,
    kPoint = 32,
    kObjectId = 64,
    kBytes = 128,
    kGeneral = 512  // whatever a value is by itself
  };
  enum UnitType { kNoUnit = 0, kAngle = 2, kCurrency = 16, kPercentage = 32 };

  // Drawings hold the place in this list; new types go to its end.
  using Data = std::variant<int, double, KxGePoint3d, KxString, KxDbSoftPointerId, std::int64_t,
                            KxArray<std::uint8_t>, KxDbImpDate, std::monostate>;

  KxValue() = default;
  KxValue(int value) : data_(value) {}
  KxValue(double value) : data_(value) {}
  KxValue(std::int64_t value) : data_(value) {}
  KxValue(const KxGePoint3d& value) : data_(value) {}
  KxValue(const KxString& value) : data_(value) {}
  KxValue(const wchar_t* value) : data_(KxString(value)) {}
  KxValue(const std::wstring& value) : data_(KxString(value)) {}
  KxValue(const KxDbSoftPointerId& value) : data_(value) {}
  KxValue(const KxArray<std::uint8_t>& value) : data_(value) {}
  KxValue(const KxDbImpDate& value) : data_(value) {}
  explicit KxValue(Data data) : data_(std::move(data)) {}

  int dataType() const;
  bool isEmpty() const { return dataType() == kUnknown; }
  // Null when the value is of another type.
  template <typename Type>
  const Type* get() const {
    return std::get_if<Type>(&data_);
  }
  const Data& data() const { return data_; }

  int unitType() const { return unitType_; }
  void setUnitType(int unitType) { unitType_ = unitType; }
  const KxString& getFormat() const { return format_; }
  void setFormat(const KxString& format) { format_ = format; }
  const KxString& look() const { return look_; }

  // The value as text, in its own format or another one.
  KxString format() const { return format(format_); }
  KxString format(const KxString& format) const;

  // False when something is lost by that. What can't be read as the other type at all stays as it is.
  bool convertTo(int dataType, int unitType);

  friend bool operator==(const KxValue&, const KxValue&) = default;

 private:
  friend void kxdbSetLook(KxValue& number, const KxString& look);

  Data data_ = std::monostate();
  int unitType_ = kNoUnit;
  KxString format_;
  KxString look_;
};

using KxFdFieldValue = KxValue;
