#include "host/services.h"

#include "host/clipboard/clip_manager.h"
#include "host/clipboard/clone_service.h"
#include "host/clipboard/data_manager.h"
#include "host/clipboard/drag_manager.h"
#include "host/clipboard/file_drop.h"
#include "host/commands/attribute_commands.h"
#include "host/frame/security_options.h"
#include "host/host.h"
#include "host/kxbase/rx.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/edit_notices.h"
#include "host/kxcore/edit_services.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/field_services.h"
#include "host/kxcore/general_services.h"
#include "host/kxcore/ole_services.h"
#include "host/kxcore/system.h"
#include "host/kxcore/table_service.h"
#include "host/kxcore/tool_tip_service.h"
#include "host/kxcore/variable_names.h"
#include "host/kxdb/annotation_protocols.h"
#include "host/kxdb/data_link_updates.h"
#include "host/kxdb/dimensions/services.h"
#include "host/kxdb/entities/hatch_outlines.h"
#include "host/kxdb/hatch_services.h"
#include "host/kxdb/references/xref_service.h"
#include "host/kxdb/viewport_data.h"
#include "host/plotting/plotting.h"
#include "host/sheetset/sheet_sets.h"
#include "host/view/picture_service.h"

namespace {

void addToRegistry(Host& host) {
  KxRxDictionary& registry = host.rx.registry;
  registry.atPut(L"KxEditor", &host.editor);
  registry.atPut(L"ServiceDictionary", &host.rx.namedServices);
  registry.atPut(L"ACRX_REGISTERED_COMMANDS", &host.commands);
  registry.atPut(VariableNames::kName, &host.part<VariableNames>());
}

void addNumbered(Host& host) {
  auto& services = host.rx.services;
  services[KxEdGeneralServices::kNumber] = &host.generalServices;
  services[KxEdFieldServices::kNumber] = &host.fieldServices;
  services[KxEdToolTipService::kNumber] = &host.part<ToolTipService>();
  services[KxGiPictureService::kNumber] = &host.part<PictureService>();
  services[KxDbHatchServices::kNumber] = &host.part<HatchServices>();
  services[KxEdReferenceEditNotices::kNumber] = &host.part<ReferenceEditNotices>();
  addDimensionServices();
}

void addNamed(Host& host) {
  NamedObjects& objects = host.system.namedObjects;
  objects.add(CVrTableService::kName, &host.tableService);
  objects.add(CVrXrefService::kName, &host.part<XrefService>());
  objects.add(CVrEditInteractive::kName, &host.part<EditInteractive>());
  objects.add(L"CVrContentEditInteractive", &host.part<ContentEditInteractive>());
  objects.add(CVrEditAttribute::kName, &host.part<AttributeQuestions>());
  objects.add(CVrFileDropHandler::kName, &host.part<FileDropHandler>());
  objects.add(CVrDeepCloneEntity::kName, &host.part<CloneService>());
  objects.add(CVrPlotSvr::kName, &host.part<PlotService>());
  objects.add(CVrSecurity::kName, &host.part<SecurityOptions>());
  NamedCallbacks& callbacks = host.system.namedCallbacks;
  callbacks.setObject(kClipManagerName, &host.part<HostClipManager>());
  callbacks.setObject(kDataManagerName, &host.part<HostDataManager>());
  callbacks.setObject(CVrDragManager::kName, &host.part<DragManager>());
}

// Interfaces that classes have beside their own.
void addProtocols(Host& host) {
  KxEdFieldServices::desc()->addX(OleFrameService::desc(), &host.part<OleFrames>());
  addDataLinkUpdates();
  addHatchFollowing();
  addViewportData();
  addAnnotationProtocols();
}

}  // namespace

void addServices(Host& host) {
  addToRegistry(host);
  addNumbered(host);
  addNamed(host);
  addProtocols(host);
  addSheetSets();
}
