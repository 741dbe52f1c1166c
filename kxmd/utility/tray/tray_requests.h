#pragma once

#include <deque>
#include <functional>

class KxApDocument;
class KxTrayItem;

// What the user asked of the tray. A command that runs would be answered or disturbed by it, so it waits for
// its end; and it is about the drawing that he saw.
class TrayRequests {
 public:
  // Answers whether it has typed a command, which comes before the next request.
  using Request = std::function<bool()>;

  void add(const KxTrayItem* item, Request request);
  void drop(const KxTrayItem* item);
  void drop(const KxApDocument* document);

  // Up to the first that has typed a command. None while something runs.
  void run();

 private:
  struct Waiting {
    const KxTrayItem* item;
    const KxApDocument* document;
    Request request;
  };

  std::deque<Waiting> waiting_;
};
