#pragma once

class KxDbDatabase;

// For a drawing that was made of another one: fields that would say something else there become the text that
// they show.
void kxdbKeepFieldValues(KxDbDatabase& made, KxDbDatabase& source);
