#pragma once

#include <QString>

/// The text behind "please", "can you" and the like, where an order begins.
QString withoutCourtesies(const QString& text);
