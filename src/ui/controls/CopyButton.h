#pragma once

#include "base/Task.h"

#include <QToolButton>

/// Copies a text and shows for a moment that it has.
class CopyButton : public QToolButton
{
    Q_OBJECT

public:
    explicit CopyButton(const QString& text, QWidget* parent = nullptr);

    /// Replaces the text that it copies.
    void setContent(const QString& text) { m_content = text; }

private:
    Task<> copy(QString text);
    void showCopied(bool isCopied);

    QString m_content;
};
