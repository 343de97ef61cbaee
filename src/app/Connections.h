#pragma once

/// Hands each area what it needs of those above it. Whoever wonders who answers whom looks here.
void connectAreas();
