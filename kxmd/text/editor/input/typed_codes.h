#pragma once

class InplaceSession;
class InplaceUndoScope;

// Codes such as %%d and \U+00B0, which become their character or change the line as soon as they are typed
// out. More of them count in single-line text.
void foldTypedCode(InplaceSession& session);
// When what stood between a character's number and further digits was deleted, these belong to it.
void refoldNumericCode(InplaceSession& session, InplaceUndoScope& scope);
