#pragma once

#include "clipboard/ClipboardContentType.h"
#include "platform/Application.h"

#include <optional>
#include <QDateTime>
#include <QUuid>

/// Text that was copied. Only `isPinned` ever changes.
struct ClipboardItem
{
    QUuid id = QUuid::createUuid();
    QString content = {}; ///< exactly as it was copied
    ClipboardContentType contentType = ClipboardContentType::text;
    QString sourceAppBundleId = {}; ///< empty, like the name, if there was no active application
    QString sourceAppName = {};
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    /// Sorts the entries in the order in which they were copied. Differs from `createdAt` only if the clock was set
    /// back.
    QDateTime position = createdAt;
    bool isPinned = false;
    /// The text and the application's name in lowercase, prepared by `prepareSearch` and not stored. Converting the
    /// whole history for every typed letter would be too slow.
    QByteArray searchText = {};

    bool operator==(const ClipboardItem&) const = default;

    void prepareSearch();

    /// Creates the entry for text that was just copied. Can block, just like `detectContentType`.
    static ClipboardItem copied(const QString& text, const std::optional<Application>& source);

    /// Call it on a worker thread: for a path, it waits up to two seconds for the file system.
    static ClipboardContentType detectContentType(const QString& text);
};
