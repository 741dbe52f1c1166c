/*
 * Finds out whether a library can be loaded by loading it in a forked child. The parent first
 * checks that the file is complete, then reads from a pipe what the child tells: with exit status
 * 0 the paths of the library and of those it uses in the folder, each ended by a null character,
 * with status 1 the reason for the refusal. A child that dies of a signal or says nothing is a
 * refusal too.
 */
#include "host/applications/library_trial.h"

#include <dlfcn.h>
#include <elf.h>
#include <fcntl.h>
#include <link.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <exception>
#include <fstream>
#include <string_view>

#include "host/applications/thrown.h"

namespace fs = std::filesystem;

namespace {

// Whether all that the headers speak of is there. The loader takes it for granted.
bool isWhole(const fs::path& path) {
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  const auto size = static_cast<std::uint64_t>(file.tellg());
  // Subtracts instead of adding, so huge values from a damaged header can't overflow. With a size
  // of 100, 20 bytes from 90 on fail, since only 10 are left.
  const auto isWithin = [size](std::uint64_t from, std::uint64_t length) {
    return from <= size && length <= size - from;
  };
  ElfW(Ehdr) head{};
  if (!file.seekg(0).read(reinterpret_cast<char*>(&head), sizeof head)) return false;
  // The table is read into this program's own header type, so entries of another size are refused.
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

// The names of the libraries that one was linked with.
std::vector<fs::path> needsOf(const link_map& library) {
  // The needed names are offsets into the string table, and the table's entry may come after them,
  // hence two passes.
  const char* names = nullptr;
  for (const ElfW(Dyn)* entry = library.l_ld; entry->d_tag != DT_NULL; ++entry)
    if (entry->d_tag == DT_STRTAB) names = reinterpret_cast<const char*>(entry->d_un.d_ptr);
  std::vector<fs::path> needs;
  for (const ElfW(Dyn)* entry = library.l_ld; names && entry->d_tag != DT_NULL; ++entry)
    if (entry->d_tag == DT_NEEDED) needs.push_back(fs::path(names + entry->d_un.d_val).filename());
  return needs;
}

// One and all that it uses, as far as they lie in the folder.
std::vector<const link_map*> usedIn(const fs::path& folder, void* library) {
  link_map* first = nullptr;
  if (dlinfo(library, RTLD_DI_LINKMAP, &first) != 0) return {};
  std::vector<const link_map*> used{first};
  while (first->l_prev) first = first->l_prev;
  // The list grows while it is walked, so it goes by index. If A needs B and B needs C, it ends as
  // A, B, C; the search for known entries stops libraries that need each other from going round
  // forever. The library itself stays first.
  for (std::size_t i = 0; i < used.size(); ++i)
    for (const fs::path& need : needsOf(*used[i]))
      for (const link_map* known = first; known; known = known->l_next)
        if (std::string_view(known->l_name).starts_with(folder.native()) &&
            fs::path(known->l_name).filename() == need &&
            std::find(used.begin(), used.end(), known) == used.end())
          used.push_back(known);
  return used;
}

int toParent = -1;

void tellParent(std::string_view what) {
  while (!what.empty()) {
    // A pipe may take only part of the text, so the rest is sent in further turns.
    const ssize_t written = write(toParent, what.data(), what.size());
    if (written < 0) _exit(2);
    what.remove_prefix(static_cast<std::size_t>(written));
  }
}

[[noreturn]] void tellWhatWasThrown() {
  tellParent(describeThrown());
  _exit(1);
}

// An exception may or may not find its way out of the loader.
[[noreturn]] void tryIn(const fs::path& file, const fs::path& folder) noexcept {
  // Whatever the library prints while it is tried is dropped.
  const int nowhere = open("/dev/null", O_RDWR);
  for (const int shown : {STDOUT_FILENO, STDERR_FILENO}) dup2(nowhere, shown);
  std::set_terminate(tellWhatWasThrown);
  void* library = nullptr;
  try {
    // RTLD_NOW resolves all functions at once, so a missing one is a refusal here and not a
    // failure at its first call.
    library = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
  } catch (...) {
    tellWhatWasThrown();
  }
  if (!library) {
    std::string_view reason = dlerror();
    if (const std::string named = file.native() + ": "; reason.starts_with(named))
      reason.remove_prefix(named.size());
    tellParent(reason);
    _exit(1);
  }
  for (const link_map* used : usedIn(folder, library))
    tellParent({used->l_name, std::strlen(used->l_name) + 1});
  // Leaves without the exit handlers and static destructors, which the child has inherited from
  // the session.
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
LibraryTrial tryLibrary(const fs::path& file, const fs::path& folder) {
  if (!isWhole(file)) return {"it is no library, or not all of it is there", {}};
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0) return {std::strerror(errno), {}};
  const pid_t child = fork();
  if (child == 0) {
    toParent = ends[1];
    tryIn(file, folder);
  }
  // While the parent holds this end open, reading would never come to an end. Reading comes before
  // waiting, because a child facing a full pipe couldn't finish.
  close(ends[1]);
  const std::string told = readAll(ends[0]);
  close(ends[0]);
  if (child < 0) return {"there is no memory to try it", {}};
  int status = 0;
  while (waitpid(child, &status, 0) < 0 && errno == EINTR) {
  }
  if (!WIFEXITED(status)) return {"it crashes while it loads", {}};
  // A library that calls exit while it loads leaves nothing in the pipe, even with status 0, so
  // this is asked before the status.
  if (told.empty()) return {"it ends the session while it loads", {}};
  if (WEXITSTATUS(status) != 0) return {told, {}};
  LibraryTrial trial;
  // "/a" and "/b" arrive as 6 characters: the paths start at 0 and 3, and the next start, 6, ends
  // the loop. Normal form lets them be compared with the recorded copies.
  for (std::size_t from = 0; from < told.size(); from = told.find('\0', from) + 1)
    trial.libraries.push_back(fs::path(told.c_str() + from).lexically_normal());
  return trial;
}
