#pragma once

#include "base/Task.h"

#include <optional>
#include <QStringList>

/// The content of an alert. The text may come from outside, so it's shown as it is, never as markup.
struct Alert
{
    enum class Style {
        plain,
        warning,
        destructive, ///< a choice can't be undone, so Enter doesn't select it
    };

    struct Field
    {
        QString text = {};
        QString placeholder = {};
        bool isSecret = false;
    };

    QString title = {};
    QString message = {};
    QStringList choices = {};                 ///< the preferred one first, which Enter selects
    bool hasNoDefault = false;                ///< no choice is suggested, and Enter selects none
    QString cancel = qtTrId("common.cancel"); ///< selects nothing, like Escape; if it's empty, there's no such button
    Style style = Style::plain;
    std::optional<Field> field = {};
    QString checkBox = {};      ///< the label of a checkbox; if it's empty, there's none
    QWidget* details = nullptr; ///< shown below the message; the alert takes ownership
    bool avoidsFocus = false;   ///< the user may be busy elsewhere, so it gets the focus only when it's clicked
};

struct AlertAnswer
{
    int choice = 0; ///< index in `choices`; `askToChoose` returns a name instead
    QString text = {};
    bool isChecked = false;
};

/// Asks the user. Returns nothing unless they select one of the choices. If there's a parent, the alert blocks only
/// that window.
Task<std::optional<AlertAnswer>> ask(Alert alert, QWidget* parent = nullptr, std::stop_token stop = {});

/// Asks for one of several answers. Each has the text of its button, and the preferred one comes first. They become the
/// alert's choices.
template <typename Answer>
Task<std::optional<Answer>> askToChoose(Alert alert, QList<std::pair<Answer, QString>> answers,
                                        QWidget* parent = nullptr, std::stop_token stop = {})
{
    for (const auto& [answer, text] : std::as_const(answers))
        alert.choices << text;
    const std::optional<AlertAnswer> selected = co_await ask(std::move(alert), parent, std::move(stop));
    co_return selected ? std::optional(answers[selected->choice].first) : std::nullopt;
}

/// Tells the user something, and returns when they close the alert. For `avoidsFocus`, see `Alert`.
Task<> tell(QString title, QString message, QWidget* parent = nullptr, std::stop_token stop = {},
            bool avoidsFocus = false);

/// Tells the user that something went wrong.
Task<> warn(QString title, QString message, QWidget* parent = nullptr, std::stop_token stop = {},
            bool avoidsFocus = false);
