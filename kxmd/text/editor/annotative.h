#pragma once

class InplaceSession;

// Whether the size of the edited text is that on paper.
void makeTextAnnotative(InplaceSession& session, bool on);
