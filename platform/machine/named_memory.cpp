#include "platform/machine/named_memory.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include "platform/machine/machine.h"
#include "platform/machine/memory.h"
#include "strings/characters.h"
#include "strings/hex.h"
#include "win/file_mappings.h"

// A file that each user holds a common lock on, which ends with him. Whoever finds it without any has come
// too late or leaves last. Nobody looks while another one does.
class NamedMemory::Memory {
 public:
  Memory(SharedFolder& folder, const std::string& path, std::size_t size)
      : path_(path), turns_(folder.path("turns")) {
    const FileLock turn(turns_);
    const int toMake = size > 0 ? O_CREAT : 0;
    file_ = ::open(path.c_str(), O_RDWR | toMake | O_CLOEXEC | O_NOFOLLOW, S_IRUSR | S_IWUSR);
    if (file_ < 0) return;
    const bool isLeft = flock(file_, LOCK_EX | LOCK_NB) == 0;
    const bool isThere =
        !isLeft || (size > 0 && ftruncate(file_, 0) == 0 && ftruncate(file_, static_cast<off_t>(size)) == 0);
    if (isThere && flock(file_, LOCK_SH) == 0) return;
    unlink(path.c_str());
    ::close(std::exchange(file_, -1));
  }
  ~Memory() {
    if (file_ < 0) return;
    const FileLock turn(turns_);
    if (flock(file_, LOCK_EX | LOCK_NB) == 0) unlink(path_.c_str());
    ::close(file_);
  }
  Memory(const Memory&) = delete;
  Memory& operator=(const Memory&) = delete;

  int file() const { return file_; }
  std::size_t size() const {
    struct stat status {};
    return fstat(file_, &status) == 0 ? static_cast<std::size_t>(status.st_size) : 0;
  }

 private:
  std::string path_, turns_;
  int file_ = -1;
};

NamedMemory::~NamedMemory() {
  while (!views_.empty()) unmap(views_.begin()->first);
}

HANDLE NamedMemory::open(std::wstring_view name, std::size_t size) {
  constexpr std::size_t kLongestFile = 255;
  const std::string file = "memory-" + text::toHex(text::toUtf8(name));
  const std::string path = name.empty() || file.size() > kLongestFile ? "" : folder_.path(file);
  if (path.empty()) return nullptr;
  auto memory = std::make_shared<Memory>(folder_, path, size);
  if (memory->file() < 0) return nullptr;
  const HANDLE handle = reinterpret_cast<HANDLE>(++lastHandle_);
  handles_[handle] = std::move(memory);
  return handle;
}

void* NamedMemory::map(HANDLE handle, std::size_t offset, std::size_t size) {
  const auto found = handles_.find(handle);
  if (found == handles_.end()) return nullptr;
  const std::size_t whole = found->second->size();
  if (offset >= whole || size > whole - offset) return nullptr;
  if (size == 0) size = whole - offset;
  void* view = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED, found->second->file(),
                    static_cast<off_t>(offset));
  if (view == MAP_FAILED) return nullptr;
  views_[view] = {size, found->second};
  return view;
}

bool NamedMemory::unmap(const void* view) {
  const auto found = views_.find(view);
  if (found == views_.end()) return false;
  munmap(const_cast<void*>(view), found->second.size);
  views_.erase(found);
  return true;
}

static NamedMemory& named() { return Machine::current().memory.named; }

HANDLE CreateFileMappingW(HANDLE file, void*, DWORD, DWORD sizeHigh, DWORD sizeLow, LPCWSTR name) {
  const std::size_t size = std::size_t{sizeHigh} << 32 | sizeLow;
  return file == INVALID_HANDLE_VALUE && name && size > 0 ? named().open(name, size) : nullptr;
}

HANDLE OpenFileMappingW(DWORD, BOOL, LPCWSTR name) { return name ? named().open(name, 0) : nullptr; }

void* MapViewOfFile(HANDLE mapping, DWORD, DWORD offsetHigh, DWORD offsetLow, std::size_t size) {
  return named().map(mapping, std::size_t{offsetHigh} << 32 | offsetLow, size);
}

BOOL UnmapViewOfFile(const void* view) { return named().unmap(view); }
