#pragma once

#include <any>
#include <QMap>
#include <QStringList>

/// Whom and what a request will reach, as its provider has settled it. Policy, approval window and execution all go by
/// this one answer.
struct ActionTarget
{
    QStringList recipients = {}; ///< every address that gets something, without display names
    /// Values of the request in the spelling in which they act, such as addresses. They take the place of the given
    /// ones.
    QMap<QString, QString> parameters = {};
    /// The event, mail or chat that a number in the request stands for, in a type of the provider's choice.
    std::any item = {};
    QString description = {}; ///< tells the user which item that is
    bool onlyReads = false;   ///< of a tool: nothing changes, and nothing leaves its server
    bool mayDestroy = false;  ///< of a tool: it may replace or delete what nobody has read
};
