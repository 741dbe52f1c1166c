#pragma once

class InplaceSession;

// Values beside the mouse while a mark of the ruler or an edge of the frame is dragged.

void showHeightTip(InplaceSession& session, int column, double height);
void showColumnWidthTip(InplaceSession& session);
void showWidthTip(InplaceSession& session);
void showFirstIndentTip(InplaceSession& session);
void showLeftIndentTip(InplaceSession& session);
void showRightIndentTip(InplaceSession& session);
void showTabTip(InplaceSession& session, double position);
void hideTip(InplaceSession& session);
