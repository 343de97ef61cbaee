#pragma once

#include <QWidget>

class Settings;

/// The switch of screen context, its privacy mode, and the applications that it leaves alone.
class ScreenContextSettingsView : public QWidget
{
public:
    explicit ScreenContextSettingsView(Settings& settings);
};
