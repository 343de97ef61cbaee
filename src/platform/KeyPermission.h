#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <QObject>

/// What this desktop wants its user to allow before Quorin can see keys, press them in other programs, and tell which
/// window is in front. In X11, nothing.
class KeyPermission : public QObject, public Service<KeyPermission>
{
    Q_OBJECT

public:
    static std::unique_ptr<KeyPermission> forThisDesktop();

    enum class Step {
        shortcuts, ///< the desktop shows Quorin's shortcuts, and the user adds them
        pressing,  ///< the desktop asks whether Quorin may press keys
        windows,   ///< an extension of GNOME's shell tells of them, from the next login on
    };
    /// Those that are still open, in the order in which to take them. Some are known only a moment after the start.
    virtual QList<Step> missing() const { return {}; }
    /// Has the desktop ask its user, who may take their time. False when they refuse.
    virtual Task<bool> take(Step) { co_return true; }

    /// Why Quorin can't get the keyboard here, whatever the user allows.
    enum class Obstacle {
        none,
        oldGnome,     ///< before 48 it has no shortcuts for other programs
        oldPlasma,    ///< before 6
        keysHidden,   ///< Plasma's setting that shows keys to X11 programs is off
        otherDesktop, ///< without the portals for it
    };
    virtual Obstacle obstacle() const { return Obstacle::none; }

Q_SIGNALS:
    void changed();
};
