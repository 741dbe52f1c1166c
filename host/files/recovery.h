#pragma once

#include <cstdint>
#include <optional>
#include <string>

class Document;

// Keeps the changes of all drawings from time to time, so that a session that is killed loses no more than
// that.
class AutomaticSave {
 public:
  // To be called where no command runs, or where one may wait for long.
  void step();

 private:
  std::optional<std::int64_t> last_;  // in seconds since 1970
};

// Whether its file lacks nothing but the view, which nobody misses.
bool isOnlyLookedAt(const Document& document);
// Keeps every drawing with other unsaved changes, and says where. For a session that ends without asking.
void keepUnsavedDrawings();

// Tells the user which drawings earlier sessions kept; answers whether there are any.
bool showLeftDrawings();
// Lets him drop them, one by one or all.
void dropLeftDrawings();
// The drawing that a kept copy was made of; empty for any other path.
std::wstring originOfLeftDrawing(const std::wstring& path);
// Says so of a kept copy when its drawing was saved after it.
void tellOfLaterSaving(const std::wstring& path);
// A drawing of an earlier session that was saved under another name needs no keeping any more, when that is
// the one it came from or when all of it is in the new file.
void forgetLeftDrawing(const std::wstring& path, const Document& saved);
