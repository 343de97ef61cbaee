#pragma once

#include "base/Task.h"

/// Lets the user choose files and folders in one dialog. Returns an empty list if they cancel.
Task<QStringList> chooseSources(QWidget* parent);
