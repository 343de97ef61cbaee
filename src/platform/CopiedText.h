#pragma once

#include <QString>

/// A clipboard format that contains "secret" if the program that copied the text, such as a password manager, asks
/// other programs not to store it.
inline constexpr char secretHint[] = "x-kde-passwordManagerHint";

struct CopiedText
{
    QString text;              ///< empty if there's no text
    bool isSecret = false;     ///< the program that copied the text asks other programs not to store it
    bool isUnselected = false; ///< copied without being selected, as by a menu item like "Copy Password"
    bool isOld = false;        ///< the desktop restored it, and the user may have deleted it from the history
    QString page = {};         ///< the address of the page that it was copied from, if Chromium tells

    bool operator==(const CopiedText&) const = default;
};
