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

    bool operator==(const CopiedText&) const = default;
};
