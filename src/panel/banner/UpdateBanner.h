#pragma once

#include "panel/banner/Banner.h"

class Button;
class QProgressBar;
class UpdateChecker;

/// Offers the available update, shows the download's progress, or asks for a restart once the update is installed.
class UpdateBanner : public Banner
{
    Q_OBJECT

public:
    explicit UpdateBanner(UpdateChecker& checker);

    void refresh();

Q_SIGNALS:
    void releaseNotesRequested();

private:
    void showProgress();

    UpdateChecker& m_checker;
    Button* m_whatsNewButton;
    QProgressBar* m_progressBar;
    Label* m_percentage;
    QWidget* m_buttonRow;
    QWidget* m_progressRow;
};
