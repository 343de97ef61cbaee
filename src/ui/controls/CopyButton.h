#pragma once

#include "platform/Pasteboard.h"
#include "ui/controls/Button.h"

/// Copies text, and briefly shows that it worked.
class CopyButton : public Button
{
    Q_OBJECT

public:
    enum class Face { symbol, symbolAndText };

    enum class Format { text, markdown }; ///< with `markdown`, programs that support formatting get formatted text

    explicit CopyButton(const QString& text, Face face = Face::symbol, Format format = Format::text);

    void setContent(const QString& text) { m_content = text; }

private:
    Task<> copy(Pasteboard::Contents contents);
    void showCopied(bool isCopied);

    QString m_content;
    const Face m_face;
    const Format m_format;
};
