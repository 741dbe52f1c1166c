#pragma once

#include <deque>
#include <functional>

class KxApDocument;
class KxTrayItem;

// What the user asked of the tray. A command that runs would be answered or disturbed by it, so it waits for
// its end; and it is about the drawing that he saw.
class TrayRequests {
 public:
  using Request = std::function<void()>;

  void add(const KxTrayItem* item, Request request);
  void drop(const KxTrayItem* item);
  void drop(const KxApDocument* document);

  // The first one, unless something runs. What it starts comes before the next.
  void runNext();

 private:
  struct Waiting {
    const KxTrayItem* item;
    const KxApDocument* document;
    Request request;
  };

  std::deque<Waiting> waiting_;
};
