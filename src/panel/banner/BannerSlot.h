#pragma once

#include <QWidget>

class UpdateChecker;

/// The place above the pages for one banner: that of an update, or else the one that says that Quorin can't send keys.
/// Without either it takes no room.
class BannerSlot : public QWidget
{
    Q_OBJECT

public:
    BannerSlot(UpdateChecker& checker, QWidget* parent);

Q_SIGNALS:
    void releaseNotesWanted();
};
