/*
 * Asks npm for the published React Native releases and picks one by comparing version numbers.
 * `npmView` runs each query and turns failure into a null value, which the callers read as an
 * empty list or text instead of an error. `newestReleaseFor` needs two answers, the templates and
 * the releases, and filters them with `runsOn`, which evaluates the range of Node.js versions that
 * each release states.
 */
#include "generators/mobile/reactnative/ReactNativeRelease.h"

#include "base/Error.h"
#include "base/Json.h"
#include "generators/ShellCommandRunner.h"

#include <algorithm>
#include <QRegularExpression>
#include <QVersionNumber>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace {
/// Null if the registry doesn't answer.
Task<QJsonValue> npmView(QString folder, QStringList arguments, std::stop_token stop)
{
    // The user's profile may print other lines first.
    static const QRegularExpression json(uR"(^[\[{"][\s\S]*)"_s, QRegularExpression::MultilineOption);
    // With npm's own retries off, the loop below decides how often to ask. Each attempt may take
    // two minutes.
    const QStringList command = {
        u"npm"_s, u"view"_s, u"--json"_s, u"--loglevel=error"_s, u"--no-update-notifier"_s, u"--fetch-retries=0"_s};
    // Try twice: without an answer, the tool would use the newest release, which may not run here or may not have a
    // template yet.
    for (int attempt = 0; attempt < 2; ++attempt) {
        const ProcessResult npm = co_await ShellCommandRunner::run(command + arguments, folder, 2min, stop);
        // Output that can't be parsed counts as a failed attempt, like a failing command. Other
        // kinds of errors pass through to the caller.
        try {
            if (npm.succeeded())
                co_return Json::parse(json.match(QString::fromUtf8(npm.output)).captured().toUtf8());
        } catch (const JsonError&) {
        }
    }
    co_return QJsonValue();
}

bool isWithin(const QVersionNumber& version, const QRegularExpressionMatch& bound)
{
    const QVersionNumber limit = QVersionNumber::fromString(bound.captured(2));
    const QString sign = bound.captured(1);
    if (sign == u"<")
        return version < limit;
    if (sign == u">=")
        return version >= limit;
    // `^20.19.4` accepts 20.20.2 but not 22.0.0. A bare `22` accepts each version that starts with
    // it, such as 22.4.1.
    return version >= limit &&
           (sign == u"^" ? version.majorVersion() == limit.majorVersion() : limit.isPrefixOf(version));
}
} // namespace

bool ReactNativeRelease::runsOn(const QString& node, const QString& range)
{
    static const QRegularExpression bound(uR"(([<>^]?=?)\s*v?(\d+(?:\.\d+)*))"_s);
    const QVersionNumber version = QVersionNumber::fromString(QString(node).remove(u'v'));
    // One alternative between `||` is enough, but all bounds inside it must hold, as in `>=20
    // <23`. A part without any number has no bounds and accepts every version, so a release that
    // states no range runs anywhere.
    return std::ranges::any_of(range.split(u"||"_s), [&](const QString& part) {
        const auto bounds = bound.globalMatch(part);
        return std::ranges::all_of(bounds,
                                   [&](const QRegularExpressionMatch& match) { return isWithin(version, match); });
    });
}

Task<QString> ReactNativeRelease::newestReleaseFor(QString folder, QString node, std::stop_token stop)
{
    // Templates are published some time after the release.
    const QJsonArray templates =
        (co_await npmView(folder, {u"@react-native-community/template@>=0.75"_s, u"scripts.version"_s}, stop))
            .toArray();
    const QJsonArray releases =
        (co_await npmView(folder, {u"react-native@>=0.75"_s, u"version"_s, u"engines.node"_s}, stop)).toArray();
    QVersionNumber newest;
    QString range;
    for (const QJsonValue& release : releases) {
        const QVersionNumber version = QVersionNumber::fromString(release[u"version"].toString());
        range = release[u"engines.node"].toString();
        // Compares version texts exactly, so a release counts only once a template names that same
        // version. A null `newest` is lower than any real version, so the first match is taken.
        if (version > newest && templates.contains(release[u"version"]) && runsOn(node, range))
            newest = version;
    }
    // Only two real answers prove that nothing fits. If either list is empty, the result is empty
    // text, and `create` in the project code then omits `--version`. The message names the range
    // of the last release in the list.
    if (newest.isNull() && !releases.isEmpty() && !templates.isEmpty())
        throw Error(qtTrId("generators.reactNative.otherNode").arg(range, node));
    co_return newest.toString();
}

Task<QString> ReactNativeRelease::nextReleaseDay(QString folder, QString version, std::stop_token stop)
{
    const QVersionNumber own = QVersionNumber::fromString(version);
    // For 0.76.3 this looks up 0.77.0. If that release isn't listed, or npm gave no answer, the
    // lookup yields empty text.
    const QString next = u"%1.%2.0"_s.arg(own.majorVersion()).arg(own.minorVersion() + 1);
    const QJsonValue days = co_await npmView(folder, {u"react-native"_s, u"time"_s}, stop);
    co_return days[next].toString().section(u'T', 0, 0);
}
