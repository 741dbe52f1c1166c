#pragma once

class CVrUnknown;

CVrUnknown& spellChecker();
