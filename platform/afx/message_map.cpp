/*
 * Ends a chain of message maps: no base, and one entry without a handler, at which CWnd::handle
 * stops.
 */
#include "afx/message_map.h"

const AFX_MSGMAP* CCmdTarget::GetMessageMap() const { return GetThisMessageMap(); }

const AFX_MSGMAP* CCmdTarget::GetThisMessageMap() {
  static const AFX_MSGMAP_ENTRY none = {0, 0, 0, 0, nullptr};
  static const AFX_MSGMAP map = {nullptr, &none};
  return &map;
}
