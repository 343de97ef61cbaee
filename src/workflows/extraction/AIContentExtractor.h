#pragma once

#include "base/Task.h"

#include <QMap>

/// By the name of the field: dateTime, title, attendees, meetingLink, sender, subject, location, notes.
using ExtractedFields = QMap<QString, QString>;

/// Finds the facts of a meeting in a mail.
namespace AIContentExtractor {
/// What the model finds within the time limit, and for the rest what the patterns find. Never fails. Nothing when the
/// model says that the mail proposes no meeting.
Task<std::optional<ExtractedFields>> extract(QString text, std::chrono::milliseconds limit);

/// The texts in the JSON object of a model's reply, without a date or a link that is none. Nothing when it says
/// that the mail proposes no meeting.
std::optional<ExtractedFields> parseJSONResponse(const QString& reply);

/// By patterns alone, which know no location and no notes.
ExtractedFields regexExtract(const QString& text);

/// Whether it is an http or https address.
bool isWebLink(const QString& text);
} // namespace AIContentExtractor
