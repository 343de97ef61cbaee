#pragma once

#include "base/Task.h"
#include "ui/controls/Button.h"

/// Copies a text and shows for a moment that it has.
class CopyButton : public Button
{
    Q_OBJECT

public:
    enum class Face { symbol, symbolAndWord };

    explicit CopyButton(const QString& text, Face face = Face::symbol);

    /// Replaces the text that it copies.
    void setContent(const QString& text) { m_content = text; }

private:
    Task<> copy(QString text);
    void showCopied(bool isCopied);

    QString m_content;
    const Face m_face;
};
