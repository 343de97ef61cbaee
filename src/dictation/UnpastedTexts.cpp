#include "dictation/UnpastedTexts.h"

#include "ui/windows/Alert.h"

#include <QStringList>

using namespace Qt::StringLiterals;

Task<> showUnpasted(QString text, QString explanation, bool isLate)
{
    static QStringList texts;
    static std::stop_source shown;
    std::exchange(shown, {}).request_stop();
    const std::stop_token replaced = shown.get_token();
    texts.removeAll(text);
    texts.prepend(text);
    const QString message = (QStringList{explanation} + texts).join(u"\n\n"_s).trimmed();
    co_await warn(qtTrId("paste.failed.title"), message, nullptr, replaced, isLate);
    if (!replaced.stop_requested())
        texts.clear();
}
