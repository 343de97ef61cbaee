#pragma once

#include "config/Setting.h"
#include "ui/settings/EditableListView.h"
#include "ui/windows/Alert.h"

/// Lets the user edit a setting that is a list of applications.
class ApplicationListView : public EditableListView
{
public:
    /// `question` asks for an application, and needs a field for its name. The **Add** button is set here.
    ApplicationListView(Setting<QString>& setting, const QString& placeholder, Alert question);
};
