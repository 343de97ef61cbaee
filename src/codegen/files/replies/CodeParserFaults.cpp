/*
 * Judges code that a model sent back by its text alone, with regular expressions and counts of
 * brackets and characters. `findOmission` and `placeholder` return the words that give a gap away,
 * or an empty string, whereas the other two return a verdict and log most reasons for a refusal.
 * `isValidCodeResponse` runs `findOmission` on both the new and the earlier text. Only compiled
 * patterns are kept between calls, so the order of calls doesn't matter.
 */
#include "codegen/files/replies/CodeParser.h"

#include "base/Log.h"
#include "base/text/Text.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

// A comment counts only if it fills its line. Dots or a word such as "rest" are enough. Otherwise,
// the next line decides: "// No changes needed" is returned before `}` or a blank line, but not
// before a statement with the same indentation.
QString CodeParser::findOmission(const QString& code)
{
    // A plain comment such as "No change needed" may also describe the line below it.
    static const QRegularExpression remark(
        uR"(^([ \t]*)(#|//|--|/\*|\{/\*|<!--)[ \t.…(]*((the |your )?((rest|remainder) of (the|this|your) )?\w+( \w+)?)"
        uR"( (remains?|stays?|is|are|goes) (here|the same|unchanged|as before|as is)|no changes?( needed)?( here)?|unchanged|same as before)"
        uR"(|(the )?rest of (the|this|your) (code|function|file|script|program|class|method|implementation|component))[ \t.…)*/}>-]*$)"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::MultilineOption);
    static const QRegularExpression sure(uR"(\.\.|…|\(|\b(rest|remainder)\b)"_s,
                                         QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression end(uR"(^\s*([})\]]|(end|fi|done|esac)\b|$))"_s);
    for (const QRegularExpressionMatch& match : remark.globalMatch(code)) {
        // The match ends before the line break, so section 1 is the following line. After the last
        // line it's empty, which `end` accepts.
        const QString nextLine = code.sliced(match.capturedEnd()).section(u'\n', 1, 1);
        if (match.captured().contains(sure) || nextLine.contains(end) || !nextLine.startsWith(match.captured(1)))
            return match.captured().trimmed();
    }
    return {};
}

bool CodeParser::isValidCodeResponse(const QString& code, const QString& before)
{
    static const QRegularExpression diff(uR"(\A(diff |--- .*\n\+\+\+ |@@ )|^-(?![-\s]).*\n\+(?![+\s]))"_s,
                                         QRegularExpression::MultilineOption);
    static const QRegularExpression comment(uR"((?<!\S)(#|//|--|/?\*).*)"_s);
    if (code.contains(diff)) {
        logLine(u"⚠️ Response is a diff, not a file"_s);
        return false;
    }
    constexpr QStringView promptWords[] = {u"Implement", u"Create",   u"Output ONLY",
                                           u"Do NOT",    u"CRITICAL", u"IMPORTANT"};
    // A remark that the earlier file has too may belong there, so it isn't held against the
    // response.
    if (!findOmission(code).isEmpty() && findOmission(before).isEmpty()) {
        logLine(u"⚠️ Response leaves code out"_s);
        return false;
    }
    const QString text = QString(code).remove(comment);
    // Counts each word once, however often it occurs. With only "Create" and "Implement", the
    // count is 2 and the code passes this check.
    const auto echoes = std::ranges::count_if(
        promptWords, [&](QStringView word) { return text.contains(word) && !before.contains(word); });
    if (echoes >= 3) {
        logLine(u"⚠️ [CodeParser] Response contains %1 prompt indicators - likely not real code"_s.arg(echoes));
        return false;
    }
    return characterCount(code.trimmed()) >= 30;
}

QString CodeParser::placeholder(const QString& code, const QString& comment)
{
    // "# Implement the countdown" is a placeholder only if no code follows. "# Todo list for the terminal" never is,
    // and neither is the rest of a sentence: "# ...and say so".
    static const QString always =
        uR"((?:(?:widget|build|view|body) )?implementation here|add (?:code here|(?:the )?implementation)\b|(?:your )?code here)"
        uR"(|(?:widget|build|view|body) implementation\b|logic here)"
        uR"(|\.\.\.(?:(?!\w)|(?:the |your )?(?:code|existing|more|other|remaining|rest)\b|.*\.\.\.))"_s;
    static const QString unlessFollowed = uR"((?:(?-i:TODO)\b|todo(?=:|\s*$)|implement\b).*+)"_s;
    static const QString end = uR"([})\]]|(?:end|fi|done|esac|pass|module\.exports|export default)\b)"
                               uR"(|return(?: (?:null|none|nil|undefined|0|false|\{\}|\[\]))?;?\s*$|\z)"_s;
    const QString mark = QRegularExpression::escape(comment);
    // The lookahead skips further comment lines, then needs a closing bracket, an empty return or
    // the like. So "# Implement the countdown" is found before `return None`, but not before
    // `count = 10`. Without the possessive quantifiers, the word "end" within a comment could pass
    // for that code.
    const QRegularExpression stub(
        uR"(%1 (?:%2|%3(?=(?:\s*%1.*+)*+\s*(?:%4)))|[/(]\* (?:implementation|(?:add )?code|implement|todo)(?: here)? \*[/)])"_s
            .arg(mark, always, unlessFollowed, end),
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::MultilineOption);
    return stub.match(code).captured();
}

// Looks at the end of the trimmed text, so `x =` or a final `else` counts as cut off, while `end
// if` doesn't. Only the first cause is logged.
bool CodeParser::isCodeComplete(const QString& code)
{
    // Complete files can end with "$?", "*/", "backup/", or "empty?", so most operators need a space before them.
    static const QRegularExpression cutOff(
        uR"(([=:,(\[]|&&|\|\||=>|(?<!\S)([-+*/?]|//|/\*))$)"
        uR"(|(?<![\w#$@]|end )(return|final|var|const|late|if|else|for|while|switch|case|class|extends|implements|with)"
        uR"(|import|export|async|await)$)"_s,
        QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression strings(uR"("(\\.|[^"\\\n])*+"|'(\\.|[^'\\\n])*+')"_s);
    const auto isClosed = [](const QString& text) {
        // In Bash, the patterns of a `case` end with a parenthesis that was never opened.
        return text.count(u'{') == text.count(u'}') && text.count(u'(') <= text.count(u')');
    };
    const QString text = code.trimmed();
    // One balanced count is enough. `echo "{"` is balanced only without its string, whereas an
    // apostrophe in a comment can make the pattern remove real brackets, so the plain text counts
    // as well.
    if (!isClosed(text) && !isClosed(QString(text).remove(strings)))
        logLine(u"⚠️ [CodeParser] Unbalanced braces: %1 open, %2 close"_s.arg(text.count(u'{')).arg(text.count(u'}')));
    else if (const QRegularExpressionMatch end = cutOff.match(text); end.hasMatch())
        logLine(u"⚠️ [CodeParser] Code appears truncated - ends with: '%1'"_s.arg(end.captured()));
    else if (const qsizetype length = characterCount(text); length < 20)
        logLine(u"⚠️ [CodeParser] Code too short to be complete: %1 chars"_s.arg(length));
    else
        return true;
    return false;
}
