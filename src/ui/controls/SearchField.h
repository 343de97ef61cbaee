#pragma once

#include <QLineEdit>

/// A field that filters what is shown. It has a button to clear it.
class SearchField : public QLineEdit
{
    Q_OBJECT

public:
    explicit SearchField(const QString& placeholder, QWidget* parent = nullptr);
};
