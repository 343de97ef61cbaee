#pragma once

#include <QTimer>
#include <QWidget>

class Banner;
class UpdateBanner;
class UpdateChecker;

/// The place above the pages for the banner of an update, or else for those that say what this session lacks: keys to
/// see and send, a tray. Without any it takes no room.
class BannerSlot : public QWidget
{
    Q_OBJECT

public:
    BannerSlot(UpdateChecker& checker, QWidget* parent);

    void refresh();

Q_SIGNALS:
    void releaseNotesWanted();

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    struct Notice
    {
        Banner* banner;
        bool (*isWanted)();
    };

    UpdateChecker& m_checker;
    UpdateBanner* m_update;
    QList<Notice> m_notices;
    QTimer m_again; ///< runs while a banner shows: what the session lacks can come meanwhile
};
