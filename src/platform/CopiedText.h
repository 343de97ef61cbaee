#pragma once

#include <QString>

struct CopiedText
{
    QString text;          ///< empty when there is none
    bool isSecret = false; ///< its program, a password manager for example, asks that nobody keep it

    bool operator==(const CopiedText&) const = default;
};
