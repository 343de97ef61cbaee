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

    /// Why Quorin can't get the keyboard here, whatever the user allows, and what they can do. Empty when it can.
    virtual QString obstacle() const { return {}; }

    enum class Step {
        shortcuts, ///< the desktop shows Quorin's shortcuts, and the user adds them
        pressing,  ///< the desktop asks whether Quorin may press keys
        windows,   ///< an extension of GNOME's shell tells of them, from the next login on
    };
    /// Those that are still open, in the order in which to take them. Some are known only a moment after the start.
    virtual QList<Step> missing() const { return {}; }
    /// What the user will see then, and what to choose there.
    virtual QString advice(Step) const { return {}; }
    /// Has the desktop ask its user, who may take their time. False when they refuse.
    virtual Task<bool> take(Step) { co_return true; }

Q_SIGNALS:
    void changed();
    /// A text couldn't be written where it belongs, because nobody has allowed it.
    void wanted();
};
