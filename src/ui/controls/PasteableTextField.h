#pragma once

#include <QLineEdit>

/// A line of text with a limit in characters as people count them. What goes beyond is cut off at the end; the
/// insertion point stays where the user was writing.
class PasteableTextField : public QLineEdit
{
    Q_OBJECT

public:
    explicit PasteableTextField(QWidget* parent = nullptr);

    /// 0 means no limit.
    void setMaxLength(int characters);
    int maxLength() const { return m_maxLength; }

private:
    int m_maxLength = 0;
};
