#pragma once

class CVrInputObject;

// Forgets what the user has done that nobody has taken yet.
void kxedResetPendingInput(CVrInputObject* input);
