#pragma once

#include "ui/Symbol.h"

#include <QWidget>

/// A setting in a `SettingsCard`: its name, and the control that changes it.
class SettingsRow : public QWidget
{
public:
    SettingsRow(Symbol icon, const QString& title, QWidget* control);
};
