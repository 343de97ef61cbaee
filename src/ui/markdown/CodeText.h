#pragma once

#include "ui/markdown/DocumentView.h"

/// Code in its colours. Lines don't wrap; long ones scroll.
class CodeText : public DocumentView
{
    Q_OBJECT

public:
    CodeText(const QString& code, TextSelection& selection, QWidget* parent = nullptr);

protected:
    void write(QTextCursor& cursor) override;

private:
    QString m_code;
};
