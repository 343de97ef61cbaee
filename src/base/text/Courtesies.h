#pragma once

#include <QString>

/// A regular expression for the usual ends of English letters, such as "Kind regards" and "Yours sincerely".
inline constexpr char16_t signOffs[] =
    u"(?:with )?(?:(?:best|kind|kindest|warm|warmest) )?(?:regards|wishes)|all the best|"
    "(?:yours )?(?:sincerely|faithfully|truly)";

/// Removes "please", "can you", and the like from the beginning, so that the text begins with the actual request.
QString withoutCourtesies(const QString& text);
/// Whether the text begins by calling the assistant: "Hey Quorin".
bool addressesAssistant(const QString& text);
