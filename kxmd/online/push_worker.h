#pragma once

#include <atomic>

#include "online/advertisement.h"
#include "win/messages.h"

// What the worker hands over. It isn't touched by the worker any more once it is delivered.
struct AdDelivery {
  std::wstring targetUrl;
  AdIcon icon;
  std::atomic<bool> isDelivered = false;

  static constexpr UINT kMessage = WM_USER + 300;  // posted to the window that is to show it
};

// What the worker needs to know, read before it starts.
struct AdRequest {
  PushSettings settings = {};
  int dotsPerInch = 96;
  std::wstring cacheFolder = {};  // empty when there is none
};

// The worker: waits, gets an advertisement with its picture, and tells the window that is to show it.
void pushInformationThread(const AdRequest& request, AdDelivery& delivery, HWND window,
                           const std::stop_token& stop);
