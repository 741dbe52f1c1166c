#include "session/vba/projects.h"

#include "access/complain.h"
#include "access/local_message.h"

bool vbaAvailable() {
  if (CVrApp* application = gVrApp()) {
    if (SUCCEEDED(application->vbaStatus())) return true;
    application->initVba();
    if (SUCCEEDED(application->vbaStatus())) return true;
  }
  complain(messageText(
      61137, L"For using Visual Basic, please install VBA7.1. Check the Help file for more details."));
  return false;
}

CVrVBAPrjMgr* availableProjectManager() { return vbaAvailable() ? kxedGetVBAProjMngImpl() : nullptr; }

KxArray<CVrVBAProject*> loadedProjects() {
  KxArray<CVrVBAProject*> projects;
  CVrVBAPrjMgr* manager = kxedGetVBAProjMngImpl();
  LONG count = 0;
  if (!manager || FAILED(manager->projectCount(&count))) return projects;
  for (LONG i = 0; i < count; ++i)
    if (CVrVBAProject* project = nullptr; SUCCEEDED(manager->projectAt(i, &project)) && project)
      projects.append(project);
  return projects;
}

CVrVBAProject* makeVbaProject() {
  CVrVBAPrjMgr* manager = availableProjectManager();
  CVrVBAProject* project = nullptr;
  return manager && SUCCEEDED(manager->newProject(&project)) ? project : nullptr;
}

CodeObject<IVbaProject> codeOf(CVrVBAProject& project) { return fetch(project, &CVrVBAProject::codeProject); }

bool isEmbedded(const CVrVBAProject& project) { return SUCCEEDED(project.isEmbedded()); }

bool isEmbeddedIn(const CVrVBAProject& project, const KxApDocument* document) {
  KxApDocument* own = nullptr;
  return document && isEmbedded(project) && SUCCEEDED(project.document(&own)) && own == document;
}

KxString locationOf(const CVrVBAProject& project) {
  KxString location;
  return SUCCEEDED(project.location(location)) ? location : KxString();
}

KxArray<KxApDocument*> openDocuments() {
  KxArray<KxApDocument*> documents;
  if (const KxApDocManager* manager = kxDocManagerPtr())
    for (const auto walk = manager->documentIterator(); !walk->done(); walk->next())
      if (walk->document()) documents.append(walk->document());
  return documents;
}

KxString shownName(const KxApDocument& document) {
  const KxString name = document.documentName();
  return name.isEmpty() ? KxString(document.documentTitle()) : name;
}
