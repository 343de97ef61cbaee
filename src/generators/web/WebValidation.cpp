/*
 * Judges a model's reply by its fences and required words, and a finished project by running the
 * framework's tools in its folder. runBuildValidation() starts from the result of the
 * installation, runs the steps in order and collects their output in one transcript. parseErrors()
 * picks the errors out of the output of failed tools, and addNew() merges them into the result.
 */
#include "generators/web/WebValidation.h"

#include "base/Log.h"
#include "generators/ShellCommandRunner.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using Outcome = BuildResult::Outcome;

namespace {
/// Nobody reads more errors than this, and comparing every error with all the others would take minutes.
constexpr qsizetype maxErrors = 1000;
/// The maximum length of one error, in characters. A minified bundle is a single line.
constexpr qsizetype maxErrorLength = 2000;

// The caret belongs to the npm alternative alone. The other words count anywhere in a line.
const QList<WebErrorLine> npmInstallErrors = {R"(^npm (ERR!|error)|ENOENT|EACCES|EPERM|peer dep missing|ERESOLVE)"};

QString section(const QString& heading, const QString& output)
{
    return u"=== %1 ===\n%2\n\n"_s.arg(heading, output);
}

/// The build repeats errors that the type check has already found.
void addNew(QList<BuildError>& errors, const QStringList& lines)
{
    for (const QString& line : lines) {
        // Two errors count as the same if either contains the other, so "a.ts: bad type" is
        // dropped after "ERROR a.ts: bad type". The shorter one stays if it came first.
        if (std::ranges::none_of(errors, [&](const BuildError& known) {
                return known.line.contains(line) || line.contains(known.line);
            }))
            errors << BuildError{.line = line};
    }
}
} // namespace

bool WebValidation::isValidCodeResponse(const WebFamily& family, const QString& reply, const QString& path)
{
    const QString fence = u"```"_s;
    // An untagged fence is refused only at the start. Further inside, it takes one of the family's
    // tags, so code that merely contains backticks can pass.
    if (reply.trimmed().startsWith(fence) ||
        std::ranges::any_of(family.fenceTags, [&](const QString& tag) { return reply.contains(fence + tag); }))
        return false;
    for (const auto& [ending, words] : family.requiredWords) {
        // The first ending that fits decides, so a longer ending has to come before a shorter one
        // that it includes.
        if (path.endsWith(ending))
            return reply.contains(words);
    }
    return true;
}

QStringList WebValidation::parseErrors(const QList<WebErrorLine>& rules, const QString& output)
{
    static const QRegularExpression lineBreak(uR"(\R)"_s);
    const QStringList lines = output.split(lineBreak);
    QStringList errors;
    // Lines that were attached to an error are still examined themselves. If one matches a rule
    // too, it's listed again on its own, and addNew() then usually drops it as part of the earlier
    // error.
    for (qsizetype number = 0; number < lines.size() && errors.size() < maxErrors; ++number) {
        const QString line = lines[number].trimmed().left(maxErrorLength);
        const auto rule =
            std::ranges::find_if(rules, [&](const WebErrorLine& rule) { return line.contains(rule.pattern); });
        if (rule != rules.end())
            errors
                << (QStringList{line} + lines.mid(number + 1, rule->followingLines)).join(u'\n').left(maxErrorLength);
    }
    return errors;
}

// The arguments are taken by value because a coroutine may still need them after the caller's
// expression has ended.
Task<BuildResult> WebValidation::runBuildValidation(WebFamily family, QString folder, BuildResult installation,
                                                    std::stop_token stop)
{
    if (family.ownCheck)
        co_return co_await family.ownCheck(folder, stop);
    const QString tag = u" [%1Validation] "_s.arg(family.name);
    // Starts as failed, so a family without any steps doesn't count as passed.
    BuildResult result{.outcome = Outcome::failed};
    if (family.usesNpm)
        result.output = section(u"npm install"_s, installation.output);
    // A failed installation ends the check only if it yields errors. Otherwise the steps run
    // anyway, and their outcome counts.
    if (installation.outcome == Outcome::failed) {
        addNew(result.errors, parseErrors(npmInstallErrors, installation.output) + installation.errorLines());
        if (!result.errors.isEmpty()) {
            logLine(u"❌%1npm install failed with %2 errors"_s.arg(tag).arg(result.errors.size()));
            co_return result;
        }
    }

    for (const WebCheckStep& step : std::as_const(family.checkSteps)) {
        logLine(u"🔧%1Running %2"_s.arg(tag, step.name));
        // If a tool isn't installed, npx would otherwise fetch and run any package with that name.
        const QStringList environment = {u"env"_s, u"npm_config_yes=false"_s, u"NO_COLOR=1"_s};
        const ProcessResult tool =
            co_await ShellCommandRunner::run(environment + step.command, folder, step.limit, stop);
        const QString output = QString::fromUtf8(tool.output);
        result.output += section(step.heading, output);
        // Each step overwrites the outcome, so the last one decides: after a failed type check and
        // a successful build, the result is passed but still holds the type errors.
        result.outcome = tool.succeeded() ? Outcome::passed : Outcome::failed;
        if (tool.succeeded())
            continue;
        QStringList errors = parseErrors(step.errors, output);
        // A tool that was stopped may have printed no error, so the timeout itself becomes the
        // first one.
        if (tool.end == ProcessResult::End::timedOut)
            errors.prepend(ShellCommandRunner::timedOutText(step.limit));
        addNew(result.errors, errors);
        // The last step is recognized by its address. This works because the loop takes references
        // and as_const keeps the list from detaching.
        if (&step != &family.checkSteps.constLast() && !errors.isEmpty())
            logLine(u"❌%1%2 failed with %3 errors"_s.arg(tag, step.name).arg(errors.size()));
        else if (&step == &family.checkSteps.constLast() && result.errors.isEmpty() && !output.trimmed().isEmpty())
            result.errors << BuildError{.line = output.trimmed().right(maxErrorLength)}; // the cause is at the end
    }
    logLine(result.outcome == Outcome::passed
                ? u"✅%1Build succeeded"_s.arg(tag)
                : u"❌%1Build failed with %2 total errors"_s.arg(tag).arg(result.errors.size()));
    co_return result;
}
