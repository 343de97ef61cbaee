/*
 * Searches a command for each pattern in a fixed table and collects the matching warnings, which
 * `mayPaste` lists when it asks the user before pasting.
 */
#include "dictation/TerminalCommandSafetyChecker.h"

#include <QRegularExpression>

namespace {
struct Danger
{
    QStringView pattern; ///< a regular expression that ignores case
    QStringView warning;
};

// The last entry relies on `withoutControlKeys` having removed line breaks at the end, so a single
// command doesn't match it. In the `curl|wget` entry, `(?s)` lets the pipe be on a later line, and
// `curl x | sudo -E bash` matches too.
constexpr Danger dangers[] = {
    {uR"(rm -(rf|fr))", u"Recursively force-delete files"},
    {uR"(rm -rf? /)", u"Delete from root directory"},
    {uR"(rm -rf ~)", u"Delete home directory"},
    {uR"(rm -rf \.)", u"Delete current directory recursively"},
    {uR"(> /dev/)", u"Write to device file"},
    {uR"(dd if=)", u"Low-level disk write"},
    {uR"(mkfs)", u"Format filesystem"},
    {uR"(chmod 777)", u"Grant all permissions"},
    {uR"(chmod -R 777)", u"Recursively grant all permissions"},
    {uR"(chown -R)", u"Recursively change ownership"},
    {uR"(mv /\* )", u"Move from root"},
    {uR"(mv \./\* /dev/null)", u"Move to null device"},
    {uR"(:\(\)\{:\|:&\};:)", u"Fork bomb"},
    {uR"((?s)\b(curl|wget)\b.*\|\s*(sudo\s+(-\S+\s+)*)?(\S*/)?\w*sh\b)", u"Download and execute script"},
    {uR"(shutdown)", u"System shutdown"},
    {uR"(reboot)", u"System reboot"},
    {uR"(halt)", u"System halt"},
    {uR"([\r\n])", u"Several lines: all but the last may run as soon as they are pasted"},
};
} // namespace

QStringList TerminalCommandSafetyChecker::checkCommand(const QString& command)
{
    QStringList warnings;
    // Doesn't stop at the first match: `rm -rf /` gives two warnings, in the table's order.
    for (const Danger& danger : dangers) {
        if (command.contains(QRegularExpression(danger.pattern.toString(), QRegularExpression::CaseInsensitiveOption)))
            warnings.append(danger.warning.toString());
    }
    return warnings;
}
