#pragma once

#include <QLineEdit>

/// A field that filters what is shown, with a button to clear the text.
class SearchField : public QLineEdit
{
    Q_OBJECT

public:
    explicit SearchField(const QString& placeholder);
};
