#pragma once

#include "base/Error.h"

class UpdateError : public Error
{
public:
    enum class Kind { serverError, invalidResponse, notEncrypted, badFileName, wrongSignature };

    explicit UpdateError(Kind kind) : Error(qtTrId(messages[int(kind)])), kind(kind) {}

    const Kind kind;

private:
    /// In the order of the kinds.
    static constexpr const char* messages[] = {
        QT_TRID_NOOP("update.error.serverError"),    QT_TRID_NOOP("update.error.invalidResponse"),
        QT_TRID_NOOP("update.error.notEncrypted"),   QT_TRID_NOOP("update.error.badFileName"),
        QT_TRID_NOOP("update.error.wrongSignature"),
    };
};
