#include "host/applications/library_trial.h"

#include <dlfcn.h>
#include <elf.h>
#include <fcntl.h>
#include <link.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <exception>
#include <fstream>
#include <vector>

namespace {

// Whether all that the headers speak of is there. The loader takes it for granted.
bool isWhole(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  const auto size = static_cast<std::uint64_t>(file.tellg());
  const auto isWithin = [size](std::uint64_t from, std::uint64_t length) {
    return from <= size && length <= size - from;
  };
  ElfW(Ehdr) head{};
  if (!file.seekg(0).read(reinterpret_cast<char*>(&head), sizeof head)) return false;
  const bool isElf =
      std::memcmp(head.e_ident, ELFMAG, SELFMAG) == 0 && head.e_phentsize == sizeof(ElfW(Phdr));
  if (!isElf || !isWithin(head.e_phoff, std::uint64_t{head.e_phnum} * sizeof(ElfW(Phdr))) ||
      !isWithin(head.e_shoff, std::uint64_t{head.e_shnum} * head.e_shentsize))
    return false;
  std::vector<ElfW(Phdr)> parts(head.e_phnum);
  file.seekg(static_cast<std::streamoff>(head.e_phoff));
  for (ElfW(Phdr) & part : parts)
    if (!file.read(reinterpret_cast<char*>(&part), sizeof part) || !isWithin(part.p_offset, part.p_filesz))
      return false;
  return true;
}

int toParent = -1;

[[noreturn]] void tellParent(const char* what) {
  const ssize_t written = write(toParent, what, std::strlen(what));
  _exit(written < 0 ? 2 : 1);
}

[[noreturn]] void tellWhatWasThrown() {
  try {
    if (const auto thrown = std::current_exception()) std::rethrow_exception(thrown);
  } catch (const std::exception& error) {
    tellParent(error.what());
  } catch (...) {
  }
  tellParent("something without a text");
}

// An exception may or may not find its way out of the loader.
[[noreturn]] void tryIn(const char* path) noexcept {
  const int nowhere = open("/dev/null", O_RDWR);
  for (const int shown : {STDOUT_FILENO, STDERR_FILENO}) dup2(nowhere, shown);
  std::set_terminate(tellWhatWasThrown);
  try {
    dlopen(path, RTLD_NOW | RTLD_LOCAL);
  } catch (...) {
    tellWhatWasThrown();
  }
  _exit(0);
}

std::string readAll(int file) {
  std::string all;
  char some[256];
  for (;;) {
    const ssize_t count = read(file, some, sizeof some);
    if (count > 0)
      all.append(some, static_cast<std::size_t>(count));
    else if (count == 0 || errno != EINTR)
      return all;
  }
}

}  // namespace

// Nothing catches what is thrown there, so another process tries it first.
std::string whyNotLoaded(const std::filesystem::path& file) {
  if (!isWhole(file)) return "it is no library, or not all of it is there";
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0) return std::strerror(errno);
  const pid_t child = fork();
  if (child == 0) {
    toParent = ends[1];
    tryIn(file.c_str());
  }
  close(ends[1]);
  const std::string thrown = readAll(ends[0]);
  close(ends[0]);
  if (child < 0) return "there is no memory to try it";
  int status = 0;
  while (waitpid(child, &status, 0) < 0 && errno == EINTR) {
  }
  if (WIFEXITED(status) && WEXITSTATUS(status) == 0) return {};
  return WIFEXITED(status) ? "it throws an exception while it loads: " + thrown : "it crashes while it loads";
}
