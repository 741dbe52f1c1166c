#pragma once

#include "host/kxbase/rx.h"
#include "host/kxdb/drawings.h"
#include "platform/machine/machine.h"

// The host application. One lives at a time, and owns the machine it runs on.
class Host {
 public:
  Host();
  ~Host();
  Host(const Host&) = delete;
  Host& operator=(const Host&) = delete;

  static Host& current();
  static Host* find();

  Machine machine;
  Rx rx;
  Drawings drawings;
};
