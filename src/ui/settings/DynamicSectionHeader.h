#pragma once

#include "ui/labels/Label.h"

/// A heading above something, such as a `SettingsCard`.
class DynamicSectionHeader : public Label
{
public:
    explicit DynamicSectionHeader(const QString& headerText) : Label(headerText, Theme::Text::heading) {}
};
