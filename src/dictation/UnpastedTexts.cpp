#include "dictation/UnpastedTexts.h"

#include "base/EnumTable.h"
#include "ui/windows/Alert.h"

#include <QStringList>

using namespace Qt::StringLiterals;

namespace {
constexpr auto explanations = enumTable<Obstacle, const char*>({
    {Obstacle::notTaken, QT_TRID_NOOP("paste.failed.message")},
    {Obstacle::otherPage, QT_TRID_NOOP("paste.otherPage.message")},
    {Obstacle::numbers, QT_TRID_NOOP("paste.numbers.message")},
    {Obstacle::clipboardHeld, QT_TRID_NOOP("paste.clipboardHeld.message")},
});
} // namespace

Task<> showUnpasted(QString text, Obstacle obstacle, bool isLate)
{
    static QStringList texts;
    static std::stop_source shown;
    std::exchange(shown, {}).request_stop();
    const std::stop_token replaced = shown.get_token();
    texts.removeAll(text);
    texts.prepend(text);
    const QString message = (QStringList{qtTrId(explanations[int(obstacle)])} + texts).join(u"\n\n"_s);
    co_await warn(qtTrId("paste.failed.title"), message, nullptr, replaced, isLate);
    if (!replaced.stop_requested())
        texts.clear();
}
