#pragma once

#include <QMap>
#include <QStringList>

/// What is known about the event that triggered a workflow. The trigger adds the first values, and then extraction and
/// the user add more. The steps take their parameters from this data.
using TriggerData = QMap<QString, QString>;

/// Don't rename these keys: stored workflows use them in `mappedParameters`.
namespace TriggerKey {
inline const QString content = QStringLiteral("triggerContent");
inline const QString keyword = QStringLiteral("meetingKeywordMatch");
inline const QString messageIndex = QStringLiteral("extractedMessageIndex");
inline const QString subject = QStringLiteral("extractedSubject");
inline const QString sender = QStringLiteral("extractedSender");
inline const QString title = QStringLiteral("extractedTitle");
inline const QString dateTime = QStringLiteral("extractedDateTime");
inline const QString endDate = QStringLiteral("extractedEndDate");
inline const QString repeats = QStringLiteral("extractedRepeats");   ///< only set for a recurring event
inline const QString isChange = QStringLiteral("extractedIsChange"); ///< only set for changes to an earlier invitation
inline const QString link = QStringLiteral("extractedLink");
inline const QString meetingLink = QStringLiteral("extractedMeetingLink");
inline const QString attendees = QStringLiteral("extractedAttendees");
inline const QString location = QStringLiteral("extractedLocation");
inline const QString notes = QStringLiteral("extractedNotes");

/// The key of an extracted field: "extractedDateTime" for "dateTime".
inline QString forField(const QString& field)
{
    return QStringLiteral("extracted") + field.left(1).toUpper() + field.mid(1);
}

/// The keys as they're logged: ["a", "b"]. The values are private, so they're never logged.
inline QString keysForLog(const TriggerData& data)
{
    QStringList quoted;
    for (const QString& key : data.keys())
        quoted << u'"' + key + u'"';
    return u'[' + quoted.join(QStringLiteral(", ")) + u']';
}
} // namespace TriggerKey
