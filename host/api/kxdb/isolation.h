#pragma once

class KxDbDatabase;
class KxDbEntity;

// Hides objects for this session only. A file never knows of it; undo does.
constexpr int kKxDbIsolateHidden = 1;

int kxdbIsolateVisibility(const KxDbEntity* entity);
// The object must be open for writing. What it consists of goes with it.
void kxdbSetIsolateVisibility(KxDbEntity* entity, int visibility, bool subentities);

// Whether the drawing has objects that were hidden so, as whoever hides them notes it.
bool kxdbGetIsolateState(const KxDbDatabase* database);
void kxdbSetIsolateState(KxDbDatabase* database, bool isolated);
