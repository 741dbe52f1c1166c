#pragma once

#include <map>
#include <optional>
#include <vector>

#include "win/clipboard.h"

// Formats of pictures, and files by name.
constexpr UINT CF_BITMAP = 2;        // the bytes of a bitmap file
constexpr UINT CF_METAFILEPICT = 3;  // a METAFILEPICT without its handle, then the metafile's bytes
constexpr UINT CF_ENHMETAFILE = 14;  // the metafile's bytes
constexpr UINT CF_HDROP = 15;

// The clipboard couldn't be had.
class COleException {};

// What is copied or dragged, in several formats at once, each as the bytes that a file would hold of it. A
// storage is the bytes of its stream "Contents".
class COleDataSource {
 public:
  using Contents = std::map<UINT, std::vector<BYTE>>;

  void Empty() { contents_.clear(); }
  void CacheData(UINT format, std::vector<BYTE> bytes) { contents_[format] = std::move(bytes); }
  const Contents& contents() const { return contents_; }

  // Puts it in the place of all that the clipboard had. Throws a COleException.
  void SetClipboard() const;
  // Leaves to the clipboard what this program has put there, so that it stays when its maker goes.
  static void FlushClipboard();

 private:
  Contents contents_;
};

// The same for those who paste it, or have it dropped on them.
class COleDataObject {
 public:
  COleDataObject() = default;
  // What somebody drags, who outlives this.
  explicit COleDataObject(const COleDataSource& dragged) : dragged_(&dragged) {}

  // Without a source it is the clipboard's.
  bool IsDataAvailable(UINT format) const;
  std::optional<std::vector<BYTE>> GetData(UINT format) const;

 private:
  const COleDataSource* dragged_ = nullptr;
};
