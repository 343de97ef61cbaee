#pragma once

#include "ui/Symbol.h"

#include <QWidget>

/// One setting in a `SettingsCard`: what it is, and the control that shows and changes it.
class SettingsRow : public QWidget
{
    Q_OBJECT

public:
    SettingsRow(Symbol icon, const QString& title, QWidget* control, QWidget* parent = nullptr);
};
