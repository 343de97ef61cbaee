#include "ui/layout/Arrangement.h"

#include <QBoxLayout>

namespace {
QWidget* arranged(QBoxLayout* layout, const QList<QWidget*>& parts, int spacing, QMargins margins)
{
    auto* widget = new QWidget;
    widget->setLayout(layout);
    layout->setContentsMargins(margins);
    layout->setSpacing(spacing);
    for (QWidget* part : parts)
        part == Arrangement::stretch ? layout->addStretch() : layout->addWidget(part);
    return widget;
}
} // namespace

QWidget* Arrangement::column(const QList<QWidget*>& parts, int spacing, QMargins margins)
{
    return arranged(new QVBoxLayout, parts, spacing, margins);
}

QWidget* Arrangement::row(const QList<QWidget*>& parts, int spacing, QMargins margins)
{
    return arranged(new QHBoxLayout, parts, spacing, margins);
}
