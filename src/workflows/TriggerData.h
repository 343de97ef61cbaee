#pragma once

#include <QMap>
#include <QStringList>

/// What is known about the thing that set a workflow off. Matching begins it, extraction and the user add to it, and
/// the steps take their parameters from it.
using TriggerData = QMap<QString, QString>;

/// Stored workflows name these keys in their `mappedParameters`.
namespace TriggerKey {
inline const QString content = QStringLiteral("triggerContent");
inline const QString keyword = QStringLiteral("meetingKeywordMatch");
inline const QString messageIndex = QStringLiteral("extractedMessageIndex");
inline const QString subject = QStringLiteral("extractedSubject");
inline const QString sender = QStringLiteral("extractedSender");
inline const QString title = QStringLiteral("extractedTitle");
inline const QString dateTime = QStringLiteral("extractedDateTime");
inline const QString endDate = QStringLiteral("extractedEndDate");
inline const QString repeats = QStringLiteral("extractedRepeats");   ///< only there for a series
inline const QString isChange = QStringLiteral("extractedIsChange"); ///< only there when an earlier version was sent
inline const QString link = QStringLiteral("extractedLink");
inline const QString meetingLink = QStringLiteral("extractedMeetingLink");
inline const QString attendees = QStringLiteral("extractedAttendees");
inline const QString location = QStringLiteral("extractedLocation");
inline const QString notes = QStringLiteral("extractedNotes");

/// The key of an extracted field: "extractedDateTime" for "dateTime".
inline QString of(const QString& field)
{
    return QStringLiteral("extracted") + field.left(1).toUpper() + field.mid(1);
}

/// For the log, which never gets the values: ["a", "b"].
inline QString list(const TriggerData& data)
{
    QStringList quoted;
    for (const QString& key : data.keys())
        quoted << u'"' + key + u'"';
    return u'[' + quoted.join(QStringLiteral(", ")) + u']';
}
} // namespace TriggerKey
