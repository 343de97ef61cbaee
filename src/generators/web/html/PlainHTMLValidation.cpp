/*
 * Checks a website of plain JavaScript modules without building it. runBuildValidation() lists the
 * modules, has Node.js parse each of them if it is installed, looks up the files behind relative
 * imports, and finally checks for index.html. Each stage appends readable text to the result's
 * output and its findings to the errors, and later stages run even if earlier ones found
 * something. The outcome depends only on whether that list of errors is empty at the end.
 */
#include "generators/web/html/PlainHTMLValidation.h"

#include "base/Files.h"
#include "base/Log.h"
#include "generators/ShellCommandRunner.h"

#include <QDirIterator>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// The paths of all modules, relative to the folder.
QStringList findJavaScriptFiles(const QDir& folder)
{
    QStringList files;
    // Hidden files are included, and the ending has to be in lower case. A missing "js" folder
    // yields an empty list, which the caller reports.
    QDirIterator walk(folder.filePath(u"js"_s), {u"*.js"_s}, QDir::Files | QDir::Hidden | QDir::CaseSensitive,
                      QDirIterator::Subdirectories);
    while (walk.hasNext())
        files << folder.relativeFilePath(walk.next());
    // The iterator promises no order; sorting keeps the report the same from run to run.
    files.sort();
    return files;
}

/// Node.js first gives the position, then quotes the source, and then says what's wrong.
QStringList parseJSErrors(const QString& output)
{
    static const QRegularExpression position(uR"(\.js:\d+)"_s);
    QStringList errors;
    for (const QString& untrimmed : output.split(u'\n')) {
        // For the lines "js/app.js:3", "const = 1", and "SyntaxError: Unexpected token '='", the
        // first becomes an entry, the quoted source is skipped, and the message is appended:
        // "js/app.js:3 - SyntaxError: Unexpected token '='". A message without a position before
        // it becomes an entry of its own, so last() is never called on an empty list.
        const QString line = untrimmed.trimmed();
        const bool isMessage = line.startsWith(u"SyntaxError:") || line.startsWith(u"Error:");
        if (line.contains(position) || (isMessage && errors.isEmpty()))
            errors << line;
        else if (isMessage)
            errors.last() += u" - "_s + line;
    }
    // The caller takes an empty list for success, so a failed run with unfamiliar output still has
    // to return one entry.
    return errors.isEmpty() ? QStringList{u"Syntax error in file"_s} : errors;
}

// The parameters are taken by value because the coroutine can be suspended while node runs, and
// references might outlive their arguments.
Task<QStringList> syntaxErrors(QString folder, QString file, std::stop_token stop)
{
    // If node got the file's name, it would read a ".js" file outside a package as CommonJS.
    const QStringList command = {u"sh"_s, u"-c"_s, uR"(exec node --input-type=module --check <"$0")"_s, file};
    const ProcessResult node = co_await ShellCommandRunner::run(command, folder, {}, stop);
    // Reading from standard input, node calls the source "[stdin]". The file's name has to replace
    // it before parsing, since parseJSErrors() recognizes positions by ".js:" and a number.
    co_return node.succeeded() ? QStringList()
                               : parseJSErrors(QString::fromUtf8(node.output).replace(u"[stdin]"_s, file));
}

QStringList verifyImports(const QString& path)
{
    // Only paths that start with a dot are captured; an import by a bare name has no file to look
    // up here.
    static const QRegularExpression import(uR"(import\s+.*?\s+from\s+['"](\.[^'"]+)['"])"_s);
    const QString code = QString::fromUtf8(readFileIfPossible(path)); // the syntax check reports unreadable files
    QStringList errors;
    for (const QRegularExpressionMatch& match : import.globalMatch(code)) {
        // The path is resolved as text: js/pages/a.js with ../api/client.js becomes
        // js/api/client.js. The first ".." removes the importing file's own name. No ending is
        // added, as browsers don't add one either, so './client' doesn't find client.js.
        if (!QFileInfo::exists(QDir::cleanPath(path + u"/../"_s + match.captured(1))))
            errors << u"Cannot resolve import '%1'"_s.arg(match.captured(1));
    }
    return errors;
}

void report(BuildResult& result, const QString& file, const QStringList& errors, const QString& noun)
{
    result.output += u"❌ %1: %2 %3(s)\n"_s.arg(file, QString::number(errors.size()), noun);
    for (const QString& error : errors)
        result.errors << BuildError{file, file + u": "_s + error};
}
} // namespace

Task<BuildResult> PlainHTMLValidation::runBuildValidation(QString folder, std::stop_token stop)
{
    const bool hasNode = (co_await ShellCommandRunner::run({u"node"_s, u"--version"_s}, {}, {}, stop)).succeeded();
    const QStringList files = findJavaScriptFiles(QDir(folder));
    // Starts as failed, so that the early return for a folder without modules needs no outcome of
    // its own.
    BuildResult result{.outcome = BuildResult::Outcome::failed};
    result.output = u"=== Node.js Check ===\n%1\n\n=== JavaScript Files ===\nFound %2 JavaScript files\n\n"_s.arg(
        hasNode ? u"Node.js is available"_s : u"Node.js not found, skipping syntax validation"_s,
        QString::number(files.size()));
    if (files.isEmpty()) {
        result.errors << BuildError{.line = u"No JavaScript files found in %1/js"_s.arg(folder)};
        co_return result;
    }

    if (hasNode) {
        logLine(u"🔧 [PlainHTMLValidation] Checking JavaScript syntax"_s);
        result.output += u"=== Syntax Check ===\n"_s;
        for (const QString& file : files) {
            // Awaited one by one, so a single node process runs at a time and the output keeps the
            // order of the files.
            if (const QStringList errors = co_await syntaxErrors(folder, file, stop); errors.isEmpty())
                result.output += u"✓ %1\n"_s.arg(file);
            else
                report(result, file, errors, u"error"_s);
        }
        result.output += u'\n';
    }

    logLine(u"🔧 [PlainHTMLValidation] Verifying imports"_s);
    result.output += u"=== Import Verification ===\n"_s;
    // Doesn't need Node.js, so imports are checked even when the syntax check was skipped.
    for (const QString& file : files) {
        if (const QStringList errors = verifyImports(folder + u'/' + file); !errors.isEmpty())
            report(result, file, errors, u"unresolved import"_s);
    }

    const bool hasPage = QFileInfo::exists(folder + u"/index.html"_s);
    result.output += hasPage ? u"\n✓ index.html exists\n"_s : u"\n❌ index.html not found\n"_s;
    if (!hasPage)
        result.errors << BuildError{.line = u"Missing index.html"_s};

    if (result.errors.isEmpty()) {
        result.outcome = BuildResult::Outcome::passed;
        logLine(u"✅ [PlainHTMLValidation] Validation passed"_s);
    } else {
        logLine(u"❌ [PlainHTMLValidation] Validation failed with %1 error(s)"_s.arg(result.errors.size()));
    }
    co_return result;
}
