#pragma once

#include <map>
#include <string>

// What a drawing holds after each number of its steps. What comes again after a change of settings is known
// only from then on.
class HistoryStates {
 public:
  void noteStep(std::size_t done, const std::string& contents) {
    states_.erase(states_.lower_bound(done), states_.end());
    states_[done] = contents;
  }
  const std::string& at(std::size_t done, const std::string& contents) {
    return states_.try_emplace(done, contents).first->second;
  }

 private:
  std::map<std::size_t, std::string> states_;
};
