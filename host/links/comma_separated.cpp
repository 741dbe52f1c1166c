#include "host/links/comma_separated.h"

#include "platform/strings/file_names.h"

bool CommaSeparatedFiles::includes(std::wstring_view file) const { return text::hasExtension(file, L".csv"); }
