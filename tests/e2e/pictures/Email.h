/*
 * Imitates a mail program's window for the pictures. The constructor builds all of it: a row each
 * for "To" and "Subject", a thin line below each, and an editable body that takes the focus.
 */
#pragma once

#include <QBoxLayout>
#include <QLabel>
#include <QPlainTextEdit>

/// An email to Anna in a simple email program. Quorin's small windows open in front of it.
class Email : public QWidget
{
public:
    explicit Email(const QString& subject, const QString& text = {})
    {
        using namespace Qt::StringLiterals;
        // The tests find the window by this title, both to wait for it and to take its picture.
        setWindowTitle(subject);
        setStyleSheet(u"* { background: white; color: #1b1b1f; font: 16px Inter; border: none }"
                      "#name { color: #74747c } #line { background: #e4e4e8 }"_s);
        auto* layout = new QVBoxLayout(this);
        layout->setContentsMargins(28, 20, 28, 20);
        layout->setSpacing(12);
        for (const auto& [name, value] : {std::pair(u"To"_s, u"Anna Lindgren"_s), std::pair(u"Subject"_s, subject)}) {
            auto* row = new QHBoxLayout;
            auto* label = new QLabel(name);
            // Both labels get the same object name, so a single style rule covers them. The lines
            // below do the same.
            label->setObjectName(u"name"_s);
            label->setFixedWidth(72);
            row->addWidget(label);
            row->addWidget(new QLabel(value), 1);
            layout->addLayout(row);
            auto* line = new QWidget;
            line->setObjectName(u"line"_s);
            line->setFixedHeight(1);
            layout->addWidget(line);
        }
        auto* body = new QPlainTextEdit(text);
        // Qt's default margin would indent the text against the labels above it.
        body->document()->setDocumentMargin(0);
        layout->addWidget(body);
        body->setFocus();
    }
};
