#pragma once

// Asked again and again during long work; any answer but 0 ends it.
class KxInterrupt {
 public:
  virtual ~KxInterrupt() = default;
  virtual int check() = 0;
};
