#pragma once

#include "maintenance/layouts/export_job.h"

// Writes the new drawing, and offers to open it. The user hears what went wrong.
void saveExportedDrawing(ExportLayoutJob& job);
