/*
 * Builds a result buffer list of six strings in which each label stands before its value: product,
 * version, edition.
 */
#include "kxcore/product_info.h"

#include "host/host.h"
#include "host/kxcore/system.h"
#include "kxbase/resbuf_list.h"

KxResBuf* kxapProductInfo() {
  const AppInfo& application = Host::current().system.appInfo;
  return kxutBuildList(RTSTR, L"Product: ", RTSTR, application.productName(), RTSTR, L"Version: ", RTSTR,
                       application.versionText(), RTSTR, L"Edition: ", RTSTR, application.editionName());
}
