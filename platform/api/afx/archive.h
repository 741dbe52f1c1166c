/*
 * Keeps bytes in memory with one position that reading and writing share, so call SeekToBegin
 * after writing to read them back from the start.
 */
#pragma once

#include <algorithm>
#include <cstring>
#include <vector>

#include "win/types.h"

// A file in memory.
class CMemFile {
 public:
  explicit CMemFile(UINT /*growBytes*/ = 1024) {}

  // Overwrites from place_ on and grows the buffer only where needed: with 10 bytes and place_ at
  // 8, writing 4 makes 12.
  void Write(const void* bytes, std::size_t count) {
    all_.resize(std::max(all_.size(), place_ + count));
    if (count > 0) std::memcpy(all_.data() + place_, bytes, count);
    place_ += count;
  }
  std::size_t Read(void* bytes, std::size_t count) {
    // place_ never passes the size, so this can't wrap below zero; at the end it gives 0.
    count = std::min(count, all_.size() - place_);
    if (count > 0) std::memcpy(bytes, all_.data() + place_, count);
    place_ += count;
    return count;
  }
  void SeekToBegin() { place_ = 0; }
  std::size_t GetLength() const { return all_.size(); }

 private:
  std::vector<BYTE> all_;
  std::size_t place_ = 0;
};

// Carries objects into such a file, or out of it.
class CArchive {
 public:
  enum Mode { store, load };

  CArchive(CMemFile* file, Mode mode) : file_(file), mode_(mode) {}

  bool IsStoring() const { return mode_ == store; }
  CMemFile& file() const { return *file_; }

 private:
  // Not owned, so the file must outlive the archive.
  CMemFile* file_;
  Mode mode_;
};
