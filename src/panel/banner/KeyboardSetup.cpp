#include "panel/banner/KeyboardSetup.h"

#include "config/Settings.h"
#include "panel/MenuBarPopover.h"
#include "platform/KeyPermission.h"
#include "ui/windows/Alert.h"

#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {
const QString wasOfferedKey = u"hasOfferedKeyboard"_s;
} // namespace

Task<> setUpKeyboard(QPointer<QWidget> parent)
{
    static bool isOpen = false;
    KeyPermission& permission = KeyPermission::shared();
    QList<KeyPermission::Step> steps = permission.missingSteps();
    SettingsFile& settings = Settings::shared().file();
    const bool isFirstTime = !settings.value<bool>(wasOfferedKey);
    const bool isRepeatedOffer = !parent && !isFirstTime;
    if (steps.isEmpty() || isRepeatedOffer || std::exchange(isOpen, true))
        co_return;
    settings.setValue(wasOfferedKey, true);
    const auto reset = qScopeGuard([] { isOpen = false; });
    QStringList advice;
    for (const KeyPermission::Step step : steps)
        advice << (steps.size() > 1 ? u"%1. "_s.arg(advice.size() + 1) : QString()) + permission.advice(step);
    enum class Setup { complete, withoutExtension };
    QList<std::pair<Setup, QString>> choices{{Setup::complete, qtTrId("common.continue")}};
    if (steps.size() > 1 && steps.contains(KeyPermission::Step::windows))
        choices << std::pair(Setup::withoutExtension, qtTrId("keyboardSetup.withoutExtension"));
    const auto choice =
        co_await askToChoose<Setup>({.title = qtTrId("keyboardSetup.title"),
                                     .message = qtTrId("keyboardSetup.message").arg(advice.join(u"\n\n"_s)),
                                     .cancel = qtTrId("keyboardSetup.later"),
                                     .avoidsFocus = !parent},
                                    choices, parent);
    if (!choice)
        co_return;
    const bool isInSettings = parent && parent->window() == &MenuBarPopover::shared();
    if (choice == Setup::withoutExtension)
        steps.removeAll(KeyPermission::Step::windows);
    for (const KeyPermission::Step step : std::as_const(steps)) {
        if (!co_await permission.take(step))
            break; // the settings will offer it again
    }
    // The desktop's questions took the keyboard focus, which closed the settings. At the first start, the next step is
    // to choose a language model.
    if (isInSettings)
        MenuBarPopover::shared().open(isFirstTime);
}
