#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <QObject>

/// The permissions that this desktop requires before Quorin can see keys, press keys in other programs, and tell which
/// window is active. X11 requires none.
class KeyPermission : public QObject, public Service<KeyPermission>
{
    Q_OBJECT

public:
    static std::unique_ptr<KeyPermission> forThisDesktop();

    /// Why Quorin can't use the keyboard at all on this desktop, and what the user can do. Empty if it can.
    virtual QString obstacle() const { return {}; }

    enum class Step {
        shortcuts, ///< the desktop lists Quorin's shortcuts, and the user adds them
        pressing,  ///< the desktop asks whether Quorin may press keys
        windows,   ///< a GNOME Shell extension reports windows to Quorin, starting with the next login
    };
    /// The remaining steps, in the order in which to take them. Some are only known shortly after startup.
    virtual QList<Step> missingSteps() const { return {}; }
    /// What the user can do if the desktop can't run the GNOME Shell extension. Empty if the extension can run or isn't
    /// installed.
    virtual QString extensionProblem() const { return {}; }
    /// What the user will see in this step, and what to choose.
    virtual QString advice(Step) const { return {}; }
    /// Makes the desktop ask the user, who may take their time. Returns false if they refuse.
    virtual Task<bool> take(Step) { co_return true; }

Q_SIGNALS:
    void changed();
    /// Text couldn't be pasted where it belongs, because the user hasn't given Quorin permission.
    void permissionNeeded();
};
