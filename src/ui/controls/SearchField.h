#pragma once

#include <QLineEdit>

/// A field that narrows what is shown, with a button that empties it.
class SearchField : public QLineEdit
{
    Q_OBJECT

public:
    explicit SearchField(const QString& placeholder, QWidget* parent = nullptr);
};
