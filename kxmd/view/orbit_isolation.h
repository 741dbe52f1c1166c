#pragma once

#include "access/owned.h"
#include "view/hidden_entities.h"

class KxDbTransactionManager;

// While it lives, only the objects that the user had chosen before are shown; all others come back at its
// end. During an edit by grips it takes the changes of the view back instead.
class OrbitIsolation {
 public:
  OrbitIsolation();
  ~OrbitIsolation();
  OrbitIsolation(const OrbitIsolation&) = delete;
  OrbitIsolation& operator=(const OrbitIsolation&) = delete;

  bool hasPreselection() const { return !pickfirst_.name.isNull(); }

 private:
  HiddenEntities others_;
  SelectionSet pickfirst_;
  KxDbTransactionManager* gripEdit_ = nullptr;
};
