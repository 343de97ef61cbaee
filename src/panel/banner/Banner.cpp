#include "panel/banner/Banner.h"

#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"

#include <QVBoxLayout>

namespace {
constexpr DynamicColor tint{0xF08C00, 0xE5B454, 0.15};
} // namespace

Banner::Banner(Symbol symbol, const QString& title)
    : DynamicBackgroundView(tint), m_column(new QVBoxLayout), m_title(new Label(title, Theme::Text::heading)),
      m_subtitle(new Label({}, Theme::Text::caption))
{
    m_column->setSpacing(2);
    m_column->addWidget(m_title);
    m_column->addWidget(m_subtitle);

    auto* line = new QHBoxLayout(this);
    line->setContentsMargins(Theme::step * 4, Theme::step * 3, Theme::step * 4, Theme::step * 3);
    line->setSpacing(Theme::step * 3);
    line->addWidget(new SymbolView(symbol, Theme::step * 8, Theme::Color::warning), 0, Qt::AlignTop);
    line->addLayout(m_column, 1);
}

void Banner::setTitle(const QString& text)
{
    m_title->setText(text);
}

void Banner::setSubtitle(const QString& text)
{
    m_subtitle->setText(text);
}

QWidget* Banner::addRow(const QList<QWidget*>& controls)
{
    auto* row = new QWidget;
    auto* line = new QHBoxLayout(row);
    line->setContentsMargins(0, Theme::step * 2, 0, 0);
    for (QWidget* control : controls)
        line->addWidget(control);
    line->addStretch();
    m_column->addWidget(row);
    return row;
}
