#pragma once

void cmdAudit();
