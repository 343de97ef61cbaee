#pragma once

#include <QByteArray>
#include <QString>

/// Text for a parser of CommonMark that takes fewer of its characters for marks than the standard would.
namespace Marks {

/// With those that models mean as such.
QByteArray rich(QStringView text);
/// With those of bold text and code.
QByteArray plain(QStringView text);
/// With none.
QByteArray none(QStringView text);
/// Isn't shown. What follows it in a line begins no block, and keeps its white space.
QByteArray textStart();

/// What the parser hands out, as it was written.
QString textOf(QByteArrayView piece);

} // namespace Marks
