#pragma once

#include <QString>

/// The visible text of an HTML email, with the address of each web link after its text. Doesn't load anything.
QString textOfHtml(QStringView html);
