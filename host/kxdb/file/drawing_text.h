#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "host/kxdb/file/object_record.h"
#include "host/kxdb/file/seal.h"
#include "kxbase/status.h"

// A drawing as it stands in a file: text, a group code and a value on two lines each. Ids hold handles here.
struct StoredDrawing {
  struct Object {
    std::wstring className;
    ObjectRecord members;
  };

  static constexpr KxDbHandle kHandles = KxDbHandle{1} << 48;  // all are below

  KxDbHandle header = 0;
  KxDbHandle nextHandle = 1;
  std::wstring macros;  // empty when it has none
  std::map<KxDbHandle, Object> objects;
};

std::string toText(const StoredDrawing& drawing);

// The same without all objects at once in memory: they are added one after the other, by rising handles.
class DrawingText {
 public:
  // Takes all but the objects from the drawing.
  explicit DrawingText(const StoredDrawing& drawing);
  ~DrawingText();
  DrawingText(const DrawingText&) = delete;
  DrawingText& operator=(const DrawingText&) = delete;

  void add(KxDbHandle handle, const StoredDrawing::Object& object);
  // Straight from an object of a drawing; the function answers the handle in the place of each id.
  using HandleOf = std::function<KxDbHandle(KxDbObjectId)>;
  void add(KxDbHandle handle, const KxDbObject& object, const HandleOf& handleOf);

  std::string finish();

 private:
  class Writer;
  class Members;
  std::unique_ptr<Writer> writer_, members_;  // the second for those of one object
};

// eBadDwgFile for a text that was cut or changed, eFileVersion for one of a later format.
Kstx::ErrorStatus fromText(std::string_view text, StoredDrawing& drawing);
// The same without all objects at once in memory: they are handed over one after the other, as long as they
// are taken, and the drawing gets all but them.
using TakeObject = std::function<bool(KxDbHandle handle, StoredDrawing::Object& object)>;
Kstx::ErrorStatus fromText(std::string_view text, StoredDrawing& drawing, const TakeObject& take);

// A damaged text in parts, each from where an object starts to where the next one does.
std::vector<std::string_view> remainingParts(std::string_view text);

// What such a part tells of its object. The handle may be missing, and the class wrong.
struct RemainingObject {
  KxDbHandle handle = 0;
  StoredDrawing::Object object;     // without the members behind one that can't be read
  bool isWhole = false;             // whether it has all
  std::vector<std::size_t> unread;  // which members have no value, since theirs can't be read
  std::size_t end = 0;              // how far it was read
};
RemainingObject remainingObject(std::string_view part);

std::wstring remainingMacros(std::string_view text);
