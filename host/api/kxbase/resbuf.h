#pragma once

#include "kxbase/geometry.h"

// The short-lived name of an entity or a selection set in prompts and result buffers.
struct KxGdsName {
  long long words[2] = {0, 0};

  bool isNull() const { return words[0] == 0 && words[1] == 0; }
  friend bool operator==(const KxGdsName&, const KxGdsName&) = default;
};

// Types of result buffers; group codes of drawing data stand beside them.
constexpr int RTREAL = 5001;
constexpr int RTPOINT = 5002;
constexpr int RTSHORT = 5003;
constexpr int RTANG = 5004;
constexpr int RTSTR = 5005;
constexpr int RTENAME = 5006;
constexpr int RTPICKS = 5007;
constexpr int RT3DPOINT = 5009;
constexpr int RTLONG = 5010;
constexpr int RTVOID = 5014;  // no value

// A typed value in a chain. Which member holds the value follows from the type.
struct KxResBuf {
  KxResBuf* next = nullptr;
  int type = 0;
  double real = 0;
  KxGePoint3d point = {};
  int integer = 0;
  wchar_t* text = nullptr;  // freed with kxutDelBuffer
  KxGdsName name = {};
};

KxResBuf* kxutNewRb(int type);
// Frees a whole chain with its texts.
void kxutRelRb(KxResBuf* chain);
