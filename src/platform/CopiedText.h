#pragma once

#include <QString>

/// The format in which a program, a password manager for example, asks that nobody keep what it has copied: it is
/// "secret" then.
inline constexpr char secretHint[] = "x-kde-passwordManagerHint";

struct CopiedText
{
    QString text;          ///< empty when there is none
    bool isSecret = false; ///< its program asks that nobody keep it

    bool operator==(const CopiedText&) const = default;
};
