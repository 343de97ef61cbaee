#pragma once

#include <QByteArray>
#include <QString>

using namespace Qt::StringLiterals;

/// Text for a parser of CommonMark that takes fewer of its characters for marks than the standard would.
namespace Marks {

/// Begins a line of text, whatever follows, and keeps its white space.
const QString lineOfText = u"\n\f"_s;

/// With those that models mean as such.
QByteArray rich(QStringView text);
/// With those of bold text and code.
QByteArray plain(QStringView text);

/// What the parser hands out, as it was written.
QString textOf(QByteArrayView piece);

} // namespace Marks
