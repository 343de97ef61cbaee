#pragma once

#include <QLineEdit>

/// A single-line field that limits the number of characters as people count them. If the text gets too long, its end is
/// cut off, and the cursor stays where it is.
class PasteableTextField : public QLineEdit
{
    Q_OBJECT

public:
    explicit PasteableTextField(QWidget* parent = nullptr);

    /// 0 means that there's no limit.
    void setMaxLength(int characters);
    int maxLength() const { return m_maxLength; }

private:
    int m_maxLength = 0;
};
