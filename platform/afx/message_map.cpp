#include "afx/message_map.h"

CObject::~CObject() = default;
CCmdTarget::~CCmdTarget() = default;

const AFX_MSGMAP* CCmdTarget::GetMessageMap() const { return GetThisMessageMap(); }

const AFX_MSGMAP* CCmdTarget::GetThisMessageMap() {
  static const AFX_MSGMAP_ENTRY none = {0, 0, 0, 0, nullptr};
  static const AFX_MSGMAP map = {nullptr, &none};
  return &map;
}
