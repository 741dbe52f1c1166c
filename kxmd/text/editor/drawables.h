#pragma once

class InplaceSession;

// Makes what is drawn of an edit of its kind.
void addDrawables(InplaceSession& session);
