#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class KxDbDatabase;
class OwnedFile;

// A copy of a drawing with changes that are not saved yet. A note beside it names the drawing, and belongs to
// this session: while that runs nobody else offers the copy, afterwards everybody does.
class KeptDrawing {
 public:
  KeptDrawing();
  ~KeptDrawing();

  // Brings the copy up to date, usually without what a command is changing. When that fails everywhere, the
  // earlier one of the same drawing stays.
  bool write(const KxDbDatabase& drawing, const std::wstring& name, bool isBeforeStep = true);
  // The same for macros, or whatever else has a name.
  using Writer = std::function<bool(const std::wstring& path)>;
  bool write(const std::wstring& name, const wchar_t* extension, const Writer& writeTo);
  // It is not needed any more.
  void remove();
  const std::wstring& path() const { return path_; }

 private:
  std::wstring name_;  // of the drawing
  std::wstring path_;
  std::unique_ptr<OwnedFile> note_;
};

// A copy whose session has ended.
struct LeftDrawing {
  std::wstring path;
  std::wstring name;  // of the drawing that it was made of
  std::int64_t written = 0;
};
// The latest first.
std::vector<LeftDrawing> leftDrawings();
void removeLeftDrawing(const LeftDrawing& left);
