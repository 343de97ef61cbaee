#pragma once

#include "ui/markdown/MarkdownOptions.h"

#include <QByteArray>
#include <QString>

namespace CommonMark {

/// Models write more than the CommonMark standard knows, and less strictly. This is the answer so that a parser of the
/// standard finds in it what was meant; `Marks::textOf` reads what it hands out.
QByteArray from(const QString& answer, const MarkdownOptions& options);

} // namespace CommonMark
