#include <utility>

#include "access/interface_language.h"
#include "access/resource_scope.h"
#include "afx/pictures.h"
#include "kxcore/paths.h"
#include "online/push_information.h"
#include "online/push_worker.h"
#include "online/worker.h"

namespace {

CPushInformation* popup = nullptr;
Worker worker;

std::wstring cacheFolder() {
  KxString folder, cache;
  if (!kxutGetAppDataDir(folder, true) || !kxutCombinePath(folder, L"KestrixAd", cache) ||
      !kxutEnsurePathExist(cache))
    return L"";
  return cache.kszPtr();
}

}  // namespace

void CPushInformation::PostNcDestroy() {
  popup = nullptr;
  delete this;
}

int startPushInformation() {
  if (popup || worker.isRunning() || !isChineseInterface()) return 0;
  if (!AfxFindResourceHandle(MAKEINTRESOURCEW(CPushInformation::kTemplate), RT_DIALOG)) return 0;
  if (!pushInformationGate()) return 0;
  AdRequest request{.dotsPerInch = GetDeviceCaps(nullptr, LOGPIXELSX), .cacheFolder = cacheFolder()};
  readPushSettings(request.settings);
  const auto delivery = std::make_shared<AdDelivery>();
  const ResourceModuleScope resources;
  popup = new CPushInformation(delivery);
  popup->Create(CPushInformation::kTemplate);
  popup->ShowWindow(SW_HIDE);
  worker.start([request, delivery, window = popup->m_hWnd](
                   const std::stop_token& stop) { pushInformationThread(request, *delivery, window, stop); },
               THREAD_PRIORITY_IDLE);
  return 0;
}

void stopPushInformation() {
  worker.stop();
  if (popup) popup->DestroyWindow();
}
