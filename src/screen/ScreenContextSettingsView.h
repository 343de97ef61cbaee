#pragma once

#include <QWidget>

class Settings;

/// Turns screen context on or off, and sets its privacy mode and the blocked applications.
class ScreenContextSettingsView : public QWidget
{
public:
    explicit ScreenContextSettingsView(Settings& settings);
};
