#pragma once

#include <QWidget>

/// Lets the user share this computer's models with other devices. The page only changes settings; the server's
/// controller reacts to them.
class LLMHostSettingsView : public QWidget
{
public:
    LLMHostSettingsView();

protected:
    void showEvent(QShowEvent* event) override;

private:
    void updateVisibility();

    QWidget* m_sleepWarning;
    QWidget* m_enabledContent; ///< hidden while sharing is off
};
