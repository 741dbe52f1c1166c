#pragma once

// OCMP: draws what two drawings, or two selections, have in common and what only one of them has.
void cmdOcmp();
