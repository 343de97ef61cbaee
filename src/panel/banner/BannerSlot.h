#pragma once

#include <QTimer>
#include <QWidget>

class Banner;
class UpdateBanner;
class UpdateChecker;

/// Shows a banner above the pages: an available update or, if there is none, what this session lacks, such as a tray or
/// permission to use the keyboard. Takes up no space if there's nothing to show.
class BannerSlot : public QWidget
{
    Q_OBJECT

public:
    BannerSlot(UpdateChecker& checker, QWidget* parent);

    void refresh();

Q_SIGNALS:
    void releaseNotesRequested();

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    struct Notice
    {
        Banner* banner;
        bool (*shouldShow)();
    };

    UpdateChecker& m_checker;
    UpdateBanner* m_updateBanner;
    QList<Notice> m_notices;
    QTimer m_recheckTimer; ///< runs while a banner is visible, because its reason may go away or change
};
