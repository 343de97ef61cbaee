#pragma once

#include "clipboard/ClipboardContentType.h"
#include "platform/Application.h"

#include <optional>
#include <QDateTime>
#include <QUuid>

/// One copied text. Only `isPinned` ever changes.
struct ClipboardItem
{
    QUuid id = QUuid::createUuid();
    QString content = {}; ///< exactly as it was copied
    ClipboardContentType contentType = ClipboardContentType::text;
    QString sourceAppBundleId = {}; ///< empty, like the name, when no application was in front
    QString sourceAppName = {};
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    bool isPinned = false;
    /// Content and name of the source in lower case, made once by `prepareSearch` and not stored. To fold the case of
    /// the whole history for each typed letter would take longer than a frame.
    QByteArray searchText = {};

    bool operator==(const ClipboardItem&) const = default;

    void prepareSearch();

    /// The entry for a text that was copied just now. Blocks like `detectContentType`.
    static ClipboardItem copied(const QString& text, const std::optional<Application>& source);

    /// Belongs on a worker: for a path it asks the file system, and waits up to two seconds for the answer.
    static ClipboardContentType detectContentType(const QString& text);
};
