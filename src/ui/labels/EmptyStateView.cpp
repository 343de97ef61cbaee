#include "ui/labels/EmptyStateView.h"

#include "ui/labels/CenteredLabel.h"
#include "ui/labels/SymbolView.h"

#include <QVBoxLayout>

EmptyStateView::EmptyStateView(Symbol symbol, const QString& title, const QString& hint, Theme::Text titleSize)
{
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(QMargins() + Theme::step * 4);
    column->addStretch();
    column->addWidget(new SymbolView(symbol, Theme::step * 8, Theme::Color::iconTint), 0, Qt::AlignHCenter);
    column->addSpacing(Theme::step);
    column->addWidget(new CenteredLabel(title, titleSize));
    column->addWidget(new CenteredLabel(hint, Theme::Text::body, Label::Tone::secondary));
    column->addStretch();
}
