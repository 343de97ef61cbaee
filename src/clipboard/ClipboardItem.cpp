/*
 * Creates entries for copied text and works out what kind of text it is. `copied` fills in the
 * type and the source, then prepares the search text from them. The detection looks at the trimmed
 * text, while the entry keeps the text as it was. It tries link, existing path and code in this
 * order, and anything else is plain text.
 */
#include "clipboard/ClipboardItem.h"

#include "base/text/Text.h"

#include <algorithm>
#include <future>
#include <QDir>
#include <QRegularExpression>
#include <QUrl>
#include <thread>

using namespace Qt::StringLiterals;

namespace {
constexpr QStringView urlSchemes[] = {u"http", u"https", u"ftp", u"ssh", u"file"};
constexpr QStringView codeMarkers[] = {u"func ",   u"class ",    u"struct ", u"enum ",    u"import ", u"def ",
                                       u"return ", u"if ",       u"for ",    u"while ",   u"const ",  u"let ",
                                       u"var ",    u"function ", u"public ", u"private ", u"static ", u"->",
                                       u"=>",      u"!=",        u"==",      u"&&",       u"||"};

bool isUrl(const QString& text)
{
    if (text.contains(u'\n'))
        return false;
    const QUrl url(text);
    return url.isValid() && std::ranges::count(urlSchemes, url.scheme()) &&
           (!url.host().isEmpty() || text.startsWith(u"file:"));
}

bool isExistingPath(const QString& text)
{
    const bool isInHome = text.startsWith(u"~/");
    if (!isInHome && !text.startsWith(u'/') && !text.startsWith(u"./"))
        return false;
    // If a network drive is dead, the call never returns and can't be canceled, so its thread is abandoned.
    std::packaged_task check(
        [path = isInHome ? QDir::homePath() + text.sliced(1) : text] { return QFileInfo::exists(path); });
    // Has to come before the task is moved into the thread. The lambda owns its copy of the path,
    // so an abandoned thread uses nothing from this call.
    std::future<bool> exists = check.get_future();
    std::thread(std::move(check)).detach();
    // A timeout counts as "doesn't exist". The future of a `packaged_task` doesn't wait in its
    // destructor, unlike one from `std::async`.
    return exists.wait_for(std::chrono::seconds(2)) == std::future_status::ready && exists.get();
}

// A marker alone isn't enough, since words like "for " also occur in prose: "wait for me" stays
// text, but `for (;;)` has a semicolon as well.
bool isCode(const QString& text)
{
    if (std::ranges::none_of(codeMarkers, [&](QStringView marker) { return text.contains(marker); }))
        return false;
    if ((text.contains(u'{') && text.contains(u'}')) || text.contains(u';'))
        return true;
    static const QRegularExpression indented(u"\\v(?:    |\\t)"_s);
    // Two line breaks mean at least three lines. The possessive `*+` avoids pointless backtracking
    // in long lines.
    static const QRegularExpression threeLines(u"\\R\\V*+\\R"_s);
    return text.contains(indented) && text.contains(threeLines);
}
} // namespace

// Has to be called again whenever the content or the application's name is set, so `copied` calls
// it last.
void ClipboardItem::prepareSearch()
{
    // A query never contains a null character, so it can't match across the two parts.
    searchText = caseFolded(content).toUtf8() + '\0' + caseFolded(sourceAppName).toUtf8();
}

ClipboardItem ClipboardItem::copied(const QString& text, const std::optional<Application>& source)
{
    ClipboardItem item{.content = text};
    item.contentType = detectContentType(text);
    if (source) {
        item.sourceAppBundleId = source->bundleIdentifier;
        item.sourceAppName = source->name;
    }
    item.prepareSearch();
    return item;
}

ClipboardContentType ClipboardItem::detectContentType(const QString& text)
{
    const QString trimmed = text.trimmed();
    if (isUrl(trimmed))
        return ClipboardContentType::url;
    // Text that starts with a slash but isn't an existing path, such as a `//` comment, can still
    // count as code.
    if (isExistingPath(trimmed))
        return ClipboardContentType::filePath;
    return isCode(trimmed) ? ClipboardContentType::code : ClipboardContentType::text;
}
