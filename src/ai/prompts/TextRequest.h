#pragma once

#include <QString>

/// Whether the words ask the model to write something ("write an email to Anna that I'll be late") instead of being the
/// text themselves. When in doubt, the answer is yes: missing a request costs more than mistaking a sentence for one.
bool asksForText(const QString& dictation);
