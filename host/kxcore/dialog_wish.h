#pragma once

class Variables;

// For as long as a command runs: it takes over what was wanted of the next one.
class DialogWish {
 public:
  explicit DialogWish(Variables& variables);
  ~DialogWish();
  DialogWish(const DialogWish&) = delete;
  DialogWish& operator=(const DialogWish&) = delete;

  static bool isGranted(const Variables& variables);

 private:
  Variables& variables_;
  const int before_;
};
