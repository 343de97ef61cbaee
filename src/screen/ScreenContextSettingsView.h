#pragma once

#include <QWidget>

/// The switch of screen context, its privacy mode, and the applications that it leaves alone.
class ScreenContextSettingsView : public QWidget
{
public:
    ScreenContextSettingsView();
};
