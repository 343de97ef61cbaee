#pragma once

#include "ui/labels/Label.h"

/// The name of what follows below, for example of a `SettingsCard`.
class DynamicSectionHeader : public Label
{
    Q_OBJECT

public:
    explicit DynamicSectionHeader(const QString& headerText, QWidget* parent = nullptr)
        : Label(headerText, Theme::Text::heading, parent)
    {
    }
};
