#pragma once

#include <QWidget>

/// What an empty conversation shows.
class ChatWelcomeView : public QWidget
{
    Q_OBJECT

public:
    explicit ChatWelcomeView(QWidget* parent = nullptr);
};
