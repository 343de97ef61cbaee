#include "workflows/extraction/QuotedMail.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString QuotedMail::withoutQuotes(QString text)
{
    constexpr auto options = QRegularExpression::MultilineOption | QRegularExpression::CaseInsensitiveOption |
                             QRegularExpression::ExtendedPatternSyntaxOption |
                             QRegularExpression::UseUnicodePropertiesOption;
    static const QRegularExpression quotedLine(uR"(^ \h* > .* )"_s, options);
    // "On Mon, Dec 21, 2026 at 9:12 AM Ann Lee <ann@example.com> wrote:". Email programs may break this into several
    // lines.
    static const QRegularExpression introduction(
        uR"(^ \h* (on|am|le|el|il|op|em) \h [^\n]{0,300} (\n [^\n]{1,200}){0,2}?
            \b (wrote|schrieb|écrit|escribió|scritto|schreef|escreveu) \b [^\n]* : \h* $)"_s,
        options);
    // The header of an email that was forwarded, or quoted by Outlook: "From:", "Sent:", "To:". It must not match the
    // details of an event: "Date:", "From: 3 PM", "To: 4 PM".
    static const QRegularExpression header(
        uR"((?(DEFINE) (?<line> ^ [\h*]* \p{L}[\p{L}\h-]{0,20} \*? : \h* \S [^\n]* \n? )
                       (?<sender> ^ [\h*]* (from|von|de|da|van) \h* \*? : [\h*]* [^\s\d*] [^\n]* \n? )
                       (?<date> ^ [\h*]* (sent|gesendet|envoyé|enviad[oa]|inviato|verzonden|date|datum|fecha|data)
                                \h* \*? : [^\n]* \n? ) )
            (?&sender) (?&line){0,3}? (?&date) | (?&date) (?&line){0,3}? (?&sender))"_s,
        options);
    return text.remove(u'\r').remove(quotedLine).remove(introduction).remove(header);
}
