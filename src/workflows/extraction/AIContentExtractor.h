#pragma once

#include "base/Task.h"

#include <QMap>

/// By field name: dateTime, endDate, title, attendees, meetingLink, sender, subject, location, notes.
using ExtractedFields = QMap<QString, QString>;

/// Finds the details of a meeting in an email.
namespace AIContentExtractor {
/// Returns what the model finds within the time limit. Patterns fill in the rest. Never fails. Returns nothing if the
/// model says that the email doesn't propose a meeting.
Task<std::optional<ExtractedFields>> extract(QString text, std::chrono::milliseconds limit);

/// Returns the values from the JSON object in a model's reply, but no invalid dates or links. Returns nothing if the
/// reply says that the email doesn't propose a meeting.
std::optional<ExtractedFields> parseJSONResponse(const QString& reply);

/// Uses only patterns, which can't find a location or notes.
ExtractedFields regexExtract(const QString& text);

/// Whether the text is an http or https address.
bool isWebLink(const QString& text);
} // namespace AIContentExtractor
