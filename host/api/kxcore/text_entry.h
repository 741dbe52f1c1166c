#pragma once

// What the frame offers beside a field in which the user types text.
void kxedAssistTextEntry(int kind);
