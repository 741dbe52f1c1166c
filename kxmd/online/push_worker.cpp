#include "online/push_worker.h"

#include "win/messages.h"
#include "win/threads.h"

void pushInformationThread(const AdRequest& request, AdDelivery& delivery, HWND window,
                           const std::stop_token& stop) {
  constexpr DWORD kDelay = 120000;
  std::vector<AdRecord> records;
  if (SleepUntilStopped(stop, kDelay) || request.cacheFolder.empty()) return;
  if (!requestAdSettings(request.settings, records, stop) || records.empty()) return;
  delivery.targetUrl = records.front().targetUrl;
  delivery.icon = selectAdIcon(records.front(), request.dotsPerInch);
  downloadAdImage(delivery.icon, request.cacheFolder, stop);
  if (delivery.icon.localPath.empty() || stop.stop_requested()) return;
  delivery.isDelivered = true;
  PostMessageW(window, AdDelivery::kMessage, 0, 0);
}
