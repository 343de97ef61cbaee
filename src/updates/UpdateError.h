/*
 * Gives each way an update can fail its own translated message, while `kind` lets callers tell the
 * failures apart.
 */
#pragma once

#include "base/EnumTable.h"
#include "base/Error.h"

class UpdateError : public Error
{
public:
    enum class Kind { serverError, invalidResponse, notEncrypted, badFileName, wrongSignature };

    explicit UpdateError(Kind kind) : Error(qtTrId(messages[int(kind)])), kind(kind) {}

    const Kind kind;

private:
    /* Holds only the text IDs, which `QT_TRID_NOOP` marks for translation. The constructor
       translates the one it needs. */
    static constexpr auto messages = enumTable<Kind, const char*>({
        {Kind::serverError, QT_TRID_NOOP("update.error.serverError")},
        {Kind::invalidResponse, QT_TRID_NOOP("update.error.invalidResponse")},
        {Kind::notEncrypted, QT_TRID_NOOP("update.error.notEncrypted")},
        {Kind::badFileName, QT_TRID_NOOP("update.error.badFileName")},
        {Kind::wrongSignature, QT_TRID_NOOP("update.error.wrongSignature")},
    });
};
