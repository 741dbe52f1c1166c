#pragma once

#include <list>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>

// Counts what was taken and must be given back: open objects, selection sets, reactors, hooks and the like.
class Ledger {
 public:
  using Counts = std::map<std::wstring, long, std::less<>>;

  // What is called back later: a function, or an object with functions of its own.
  struct Callee {
    template <typename T>
    Callee(T* callee) : address(reinterpret_cast<const void*>(callee)), code(address) {
      if constexpr (!std::is_function_v<T>) {
        static_assert(std::is_polymorphic_v<T>);
        if (callee) code = *reinterpret_cast<const void* const*>(callee);
      }
    }
    Callee(const void* itsAddress, const void* itsCode) : address(itsAddress), code(itsCode) {}

    const void* address;
    const void* code;
  };

  void take(std::wstring_view kind) { change(kind, 1); }
  void give(std::wstring_view kind) { change(kind, -1); }
  // The same for what belongs to the program that brings its code, and keeps that from going. It isn't
  // counted then: whoever takes it may give it back at any time.
  void take(std::wstring_view kind, const Callee& callee) {
    if (!own(kind, callee)) take(kind);
  }
  void give(std::wstring_view kind, const Callee& callee) {
    if (!disown(kind, callee)) give(kind);
  }
  // Answer whether it belongs to a program.
  bool own(std::wstring_view kind, const Callee& callee);
  bool disown(std::wstring_view kind, const Callee& callee);

  // The code of a program that may go before the host does.
  struct Program {
    const void* begin = nullptr;
    const void* end = nullptr;
    std::multimap<const void*, std::wstring> held = {};

    bool has(const void* place) const { return place >= begin && place < end; }
    std::wstring look() const;
  };
  Program* add(const Program& program) { return &programs_.emplace_back(program); }
  void remove(const Program* program) {
    programs_.remove_if([program](const Program& known) { return &known == program; });
  }
  bool isOfProgram(const Callee& callee) { return programOf(callee) != nullptr; }

  long count(std::wstring_view kind) const;

  const Counts& counts() const { return counts_; }
  // What is held beyond an earlier state, as text for a person; empty when nothing is.
  std::wstring heldSince(const Counts& before) const;
  Counts changesSince(const Counts& before) const;
  // Each kind by its number, so many times.
  void change(const Counts& by, int times);

 private:
  void change(std::wstring_view kind, long by);
  Program* programOf(const Callee& callee);

  Counts counts_;  // without zeros
  std::list<Program> programs_;
};
