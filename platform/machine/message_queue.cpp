/*
 * Passes messages between threads under one lock. Posted messages are copied and taken later,
 * whereas a sent one carries a promise: send blocks on its future until answerSent has called the
 * window procedure. After close, a send gets 0 at once.
 */
#include "platform/machine/message_queue.h"

#include <algorithm>

void MessageQueue::post(const MSG& message) {
  {
    const std::lock_guard lock(lock_);
    posted_.push_back(message);
  }
  changed_.notify_all();
}

LRESULT MessageQueue::send(const MSG& message) {
  std::future<LRESULT> answer;
  {
    const std::lock_guard lock(lock_);
    if (isClosed_) return 0;
    // The future is fetched under the lock, since the receiver may pop the entry as soon as the
    // lock is free.
    answer = sent_.emplace_back(Sent{message}).answer.get_future();
  }
  changed_.notify_all();
  try {
    return answer.get();
  } catch (const std::future_error&) {  // closed meanwhile
    return 0;
  }
}

void MessageQueue::answerSent() {
  const auto next = [this]() -> std::optional<Sent> {
    const std::lock_guard lock(lock_);
    if (sent_.empty()) return std::nullopt;
    std::optional<Sent> first = std::move(sent_.front());
    sent_.pop_front();
    return first;
  };
  // The lock is free while a message is handled, because the window procedure may post messages
  // itself and lock_ can't be taken twice by one thread.
  while (std::optional<Sent> sent = next()) {
    const MSG& message = sent->message;
    sent->answer.set_value(SendMessageW(message.hwnd, message.message, message.wParam, message.lParam));
  }
}

std::optional<MSG> MessageQueue::take(const std::function<bool(const MSG&)>& fits, bool remove) {
  const std::lock_guard lock(lock_);
  const auto found = std::find_if(posted_.begin(), posted_.end(), fits);
  if (found == posted_.end()) return std::nullopt;
  const MSG message = *found;
  if (remove) posted_.erase(found);
  return message;
}

bool MessageQueue::await(const std::function<bool()>& isWorthIt) {
  std::unique_lock lock(lock_);
  const auto hasMessage = [this] { return !posted_.empty() || !sent_.empty(); };
  changed_.wait_for(lock, patience, [&] { return hasMessage() || !isWorthIt(); });
  return hasMessage();
}

void MessageQueue::wake() {
  const std::lock_guard lock(lock_);
  changed_.notify_all();
}

void MessageQueue::close() {
  const std::lock_guard lock(lock_);
  isClosed_ = true;
  // A promise destroyed without an answer makes its future throw, which ends the wait in send.
  sent_.clear();
}
