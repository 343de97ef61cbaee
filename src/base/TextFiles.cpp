/*
 * Recognizes text files by their extension and finds the encoding of their bytes: a byte order
 * mark decides, then valid UTF-8, then Latin-1, which can decode anything.
 */
#include "base/TextFiles.h"

#include <algorithm>
#include <QFileInfo>
#include <QStringDecoder>

bool TextFiles::hasTextExtension(const QString& path)
{
    return std::ranges::find(extensions, QFileInfo(path).suffix().toLower()) != std::end(extensions);
}

std::optional<QString> TextFiles::decoded(const QByteArray& bytes, bool isComplete)
{
    // This comes before the search for zero bytes because UTF-16 text is full of them.
    if (const auto detected = QStringConverter::encodingForData(bytes))
        return QString(QStringDecoder(*detected)(bytes));
    if (bytes.contains('\0'))
        return std::nullopt;
    // Only allow an incomplete character at the end if the file continues.
    QStringDecoder utf8(QStringConverter::Utf8,
                        isComplete ? QStringConverter::Flag::Stateless : QStringConverter::Flag::Default);
    const QString text = utf8(bytes);
    return utf8.hasError() ? QString::fromLatin1(bytes) : text;
}
