#include "dictation/UnpastedTexts.h"

#include "base/EnumTable.h"
#include "ui/windows/Alert.h"

#include <QStringList>

using namespace Qt::StringLiterals;

namespace {
struct Reason
{
    Obstacle obstacle;
    bool isFailure;
    const char* message;
};

constexpr Reason reasons[] = {
    {Obstacle::notTaken, true, QT_TRID_NOOP("paste.failed.message")},
    {Obstacle::notReplaced, false, QT_TRID_NOOP("paste.notReplaced.message")},
    {Obstacle::noKeys, false, QT_TRID_NOOP("paste.noKeys.message")},
    {Obstacle::placeLeft, false, QT_TRID_NOOP("paste.placeLeft.message")},
    {Obstacle::numbers, true, QT_TRID_NOOP("paste.numbers.message")},
    {Obstacle::clipboardHeld, true, QT_TRID_NOOP("paste.clipboardHeld.message")},
};
static_assert(isInEnumOrder(reasons, &Reason::obstacle));
} // namespace

Task<> showUnpasted(QString text, Obstacle obstacle, Attention asked)
{
    static QStringList texts;
    static std::stop_source shown;
    std::exchange(shown, {}).request_stop();
    const std::stop_token replaced = shown.get_token();
    texts.removeAll(text);
    texts.prepend(text);
    const Reason& reason = reasons[size_t(obstacle)];
    const QString message = (QStringList{qtTrId(reason.message)} + texts).join(u"\n\n"_s);
    const bool isForKeys = obstacle == Obstacle::placeLeft || obstacle == Obstacle::noKeys; // in the other window
    const bool isLate = isForKeys || !asked.isHeld();
    if (reason.isFailure)
        co_await warn(qtTrId("paste.failed.title"), message, nullptr, replaced, isLate);
    else
        co_await tell(qtTrId("paste.ready.title"), message, nullptr, replaced, isLate);
    if (!replaced.stop_requested())
        texts.clear();
}
