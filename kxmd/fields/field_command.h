#pragma once

// Places a new text that shows a field.
void cmdField();
