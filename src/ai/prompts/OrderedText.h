#pragma once

#include <QString>

/// Whether words order a text, as "write an e-mail to Anna that I'll be late", where they usually are the text. It is
/// lenient: an order that is missed costs more than a sentence that is taken for one.
bool ordersText(const QString& dictation);
