#pragma once

#include "base/Task.h"

/// Lets the user choose files and folders in one dialog; none when they cancel.
Task<QStringList> chooseSources(QWidget* parent);
