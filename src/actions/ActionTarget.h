#pragma once

#include <any>
#include <QMap>
#include <QStringList>

/// Who and what a request will reach, according to its provider. The policies, the approval window, and the provider
/// itself all rely on this.
struct ActionTarget
{
    QStringList recipients = {}; ///< all addresses that will get something, without display names
    /// Corrected values for the request, such as complete addresses. They replace the original ones.
    QMap<QString, QString> parameters = {};
    /// The event, email, or chat that a number in the request refers to. The provider chooses the type.
    std::any item = {};
    QString description = {}; ///< describes the item to the user
    /// What the user should check first, in sentences for them. If there are any, Quorin asks them.
    QStringList doubts = {};
    bool onlyReads = false; ///< only for tools: nothing changes, and no data leaves the server
};
