#pragma once

#include "maintenance/layouts/export_job.h"

// Copies what each viewport shows of the model to where it is seen on the paper.
void flattenViewports(ExportLayoutJob& job);
