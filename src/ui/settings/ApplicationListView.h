#pragma once

#include "config/Setting.h"
#include "ui/settings/EditableListView.h"
#include "ui/windows/Alert.h"

/// Lets the user edit a setting that is a list of applications.
class ApplicationListView : public EditableListView
{
public:
    /// The question needs a field for the application's name. Its button is added automatically.
    ApplicationListView(Setting<QString>& setting, const QString& placeholder, Alert question);
};
