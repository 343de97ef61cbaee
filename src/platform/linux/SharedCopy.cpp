#include "platform/linux/SharedCopy.h"

#include "platform/CopiedText.h"
#include "platform/linux/Session.h"
#include "platform/linux/wayland/DataControl.h"
#include "platform/linux/x11/X11ClipboardReader.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
const QString latin1 = u"STRING"_s;
/// The best one comes first. In "text/plain", GTK programs end lines with "\r\n".
const QStringList textFormats{u"UTF8_STRING"_s, u"text/plain;charset=utf-8"_s, u"text/plain"_s, latin1, u"TEXT"_s};

std::optional<SharedCopy::Formats> withPlainText(std::optional<SharedCopy::Formats> copy)
{
    for (const QString& format : textFormats) {
        if (copy && copy->contains(format)) {
            const QByteArray text = copy->take(format);
            copy->insert(u"text/plain"_s, format == latin1 ? QString::fromLatin1(text).toUtf8() : text);
        }
    }
    return copy;
}
} // namespace

QStringList SharedCopy::text(const QStringList& offered)
{
    const auto best =
        std::ranges::find_if(textFormats, [&](const QString& format) { return offered.contains(format); });
    return best == textFormats.end() ? QStringList() : QStringList{*best};
}

bool SharedCopy::isReportedByX11()
{
    return session() == Session::x11 || session() == Session::gnome;
}

Task<std::optional<SharedCopy::Formats>> SharedCopy::read(const char* selection, Choice choose)
{
    if (isReportedByX11())
        co_return co_await readFromX11(selection, choose);
    co_return withPlainText(co_await DataControl::shared().read(selection, choose));
}

Task<std::optional<SharedCopy::Formats>> SharedCopy::readFromX11(const char* selection, Choice choose)
{
    co_return withPlainText(co_await onWorker([selection, choose] { return readSelection(selection, choose); }));
}

bool SharedCopy::isSecret(const Formats& copy)
{
    const auto hint = copy.find(QLatin1String(secretHint));
    return hint != copy.end() && (hint->isEmpty() || *hint == "secret"); // if the hint can't be read, assume a secret
}
