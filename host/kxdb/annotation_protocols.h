#pragma once

// The host's own classes with annotative objects answer as such.
void addAnnotationProtocols();
