#pragma once

// What the user has typed on the command line of a document.
class CVrInputHistory {
 public:
  virtual ~CVrInputHistory();
  virtual int count() const = 0;
  virtual const wchar_t* entry(int index) const = 0;
};
