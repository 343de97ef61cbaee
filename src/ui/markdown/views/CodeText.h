#pragma once

#include "ui/markdown/views/DocumentView.h"

/// Code in color. Its lines don't wrap: long ones scroll.
class CodeText : public DocumentView
{
    Q_OBJECT

public:
    CodeText(QString code, TextSelection& selection);

protected:
    void write(QTextCursor& cursor) override;

private:
    const QString m_code;
};
