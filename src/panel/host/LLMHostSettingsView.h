#pragma once

#include <QWidget>

/// The page on which the user lets other devices use this machine's models. It writes settings, which the server's
/// controller follows.
class LLMHostSettingsView : public QWidget
{
    Q_OBJECT

public:
    LLMHostSettingsView();

protected:
    void showEvent(QShowEvent* event) override;

private:
    void showState();

    QWidget* m_sleepWarning;
    QWidget* m_whileEnabled;
};
