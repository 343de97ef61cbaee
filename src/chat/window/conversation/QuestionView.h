#pragma once

#include <QWidget>

/// A question of the user, at the far side of the conversation, with the names of its files and a button that asks it
/// again.
class QuestionView : public QWidget
{
    Q_OBJECT

public:
    /// `content` as a message has it: the names of files follow the question in a line of their own.
    explicit QuestionView(const QString& content, QWidget* parent = nullptr);

Q_SIGNALS:
    void retryWanted(const QString& question);
};
