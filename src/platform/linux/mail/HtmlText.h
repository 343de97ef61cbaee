#pragma once

#include <QString>

/// What a reader sees of a mail in HTML, with the address of each web link behind its words. Loads nothing.
QString textOfHtml(QStringView html);
