#pragma once

// Hears of the editor, the documents, a drawing or an object for as long as it lives. These must outlive it,
// and an object must stay open. Without any there is nothing to hear.
template <typename Subject, typename Reactor>
class ReactorScope {
 public:
  ReactorScope(Subject* subject, Reactor& reactor) : subject_(subject), reactor_(reactor) {
    if (subject_) subject_->addReactor(&reactor_);
  }
  ~ReactorScope() {
    if (subject_) subject_->removeReactor(&reactor_);
  }
  ReactorScope(const ReactorScope&) = delete;
  ReactorScope& operator=(const ReactorScope&) = delete;

 private:
  Subject* subject_;
  Reactor& reactor_;
};
