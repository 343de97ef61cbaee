#pragma once

#include "config/Setting.h"
#include "ui/settings/EditableListView.h"
#include "ui/windows/Alert.h"

/// Shows and edits a setting that names applications.
class ApplicationListView : public EditableListView
{
public:
    /// The question has a field for the application to add, and gets its button here.
    ApplicationListView(Setting<QString>& setting, const QString& placeholder, Alert question);
};
