#pragma once

#include "base/Task.h"

#include <optional>
#include <QStringList>

/// What an alert shows. Its texts may come from outside: they are shown as they are, never as markup.
struct Alert
{
    enum class Style {
        plain,
        warning,
        destructive, ///< a choice can't be taken back, so Return doesn't take it
    };

    struct Field
    {
        QString text = {};
        QString placeholder = {};
        int maxLength = 0; ///< in characters; 0 = no limit
        bool isSecret = false;
    };

    QString title = {};
    QString message = {};
    QStringList choices = {};                 ///< the preferred one first: Return takes it
    bool isNonePreferred = false;             ///< no choice is suggested, and Return takes none
    QString cancel = qtTrId("common.cancel"); ///< chooses nothing, as Escape does; an empty text leaves out the button
    Style style = Style::plain;
    std::optional<Field> field = {};
    QString checkBox = {};
    QWidget* details = nullptr; ///< shown below the message; the alert takes it over
    bool isLate = false;        ///< the user has turned to other work, so it gets the keyboard only once it is clicked
};

struct AlertAnswer
{
    int choice = 0; ///< index in `choices`; `askWhich` has a name for each
    QString text = {};
    bool isChecked = false;
};

/// Asks the user and returns nothing unless they took one of the choices. With a parent the alert covers that window
/// alone.
Task<std::optional<AlertAnswer>> ask(Alert alert, QWidget* parent = nullptr, std::stop_token stop = {});

/// Asks for one of several answers, each with the words on its button, the preferred one first. They are the alert's
/// choices.
template <typename Answer>
Task<std::optional<Answer>> askWhich(Alert alert, QList<std::pair<Answer, QString>> answers, QWidget* parent = nullptr,
                                     std::stop_token stop = {})
{
    for (const auto& [answer, words] : std::as_const(answers))
        alert.choices << words;
    const std::optional<AlertAnswer> taken = co_await ask(std::move(alert), parent, std::move(stop));
    co_return taken ? std::optional(answers[taken->choice].first) : std::nullopt;
}

/// Tells the user something and returns when they have seen it. `isLate` as in `Alert`.
Task<> tell(QString title, QString message, QWidget* parent = nullptr, std::stop_token stop = {}, bool isLate = false);

/// Tells the user that something went wrong.
Task<> warn(QString title, QString message, QWidget* parent = nullptr, std::stop_token stop = {}, bool isLate = false);
