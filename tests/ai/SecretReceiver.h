#pragma once

#include "ai/AIService.h"

#include <QAbstractButton>
#include <QApplication>
#include <QTextEdit>

/// A model that keeps what was sent to it.
struct SecretReceiver : AIService
{
    QStringList received;

    Task<AIReply> reply(QString text, FormattingContext, std::stop_token) override
    {
        received.append(text);
        co_return AIReply{.text = QStringLiteral("reply")};
    }
    Task<std::optional<QString>> checkConnection(std::stop_token) override { co_return std::nullopt; }
    AIProvider provider() const override { return AIProvider::groq; }
    QString model() const override { return {}; }
    bool isSmallModel() const override { return false; }
    int maxOutputTokens() const override { return 0; }
};

/// All that the open window says.
inline QString shownText()
{
    QString text;
    for (QWidget* widget : QApplication::allWidgets())
        if (auto* words = qobject_cast<QTextEdit*>(widget); words && words->isVisible())
            text += words->toPlainText() + u'\n';
    return text;
}

/// False when no open window has the button.
inline bool press(const QString& button)
{
    for (QWidget* widget : QApplication::allWidgets())
        if (auto* candidate = qobject_cast<QAbstractButton*>(widget);
            candidate && candidate->isVisible() && candidate->text() == button) {
            candidate->click();
            return true;
        }
    return false;
}
