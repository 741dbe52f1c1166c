#pragma once

// The colours of the user interface.
class CVrColorScheme {
 public:
  static constexpr int kLight = 1;
  static constexpr int kChanged = 50000;  // a notice: the application has another look

  virtual ~CVrColorScheme();
  virtual int darkScheme() const = 0;
  virtual int currentScheme() const = 0;
  virtual void setCurrentScheme(int scheme) = 0;
  virtual void notify(int notice) = 0;
};

// The look of the whole application. Filling it answers false when it must be set again.
struct KxUiAppLook {
  int style = 0;
};
bool kxuiGetAppLook(KxUiAppLook& look);
void kxuiSetAppLook(const KxUiAppLook& look);
