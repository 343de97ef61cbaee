/*
 * Explains why a provider can't be used and shows two ways to go on, a local model and a cloud
 * service. The ways are fixed when the widget is created; only the reason above them changes,
 * through setReason().
 */
#include "panel/provider/ModelAlternatives.h"

#include "panel/pages/SettingsPage.h"
#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"

#include <QVBoxLayout>

namespace {
// Lays out a symbol with a name and the steps beside it. The widget owns all parts, because adding
// the column to the row hands its labels over as well.
QWidget* newAlternative(Symbol symbol, const QString& name, const QString& steps)
{
    auto* alternative = new QWidget;
    auto* column = new QVBoxLayout;
    column->setSpacing(Theme::step / 2);
    column->addWidget(new Label(name));
    column->addWidget(new Label(steps, Theme::Text::caption));

    auto* row = new QHBoxLayout(alternative);
    row->setContentsMargins(Theme::step * 4, Theme::step * 3, Theme::step * 4, Theme::step * 3);
    row->setSpacing(Theme::step * 3);
    row->addWidget(new SymbolView(symbol));
    // The stretch gives the text all the width that the symbol leaves.
    row->addLayout(column, 1);
    return alternative;
}
} // namespace

// The reason starts out empty, so the owner has to call setReason() before showing the widget.
ModelAlternatives::ModelAlternatives(QWidget* parent)
    : QWidget(parent), m_reason(new Label({}, Theme::Text::body, Label::Tone::secondary))
{
    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step * 5);
    column->addWidget(m_reason);
    column->addWidget(SettingsPage::section(qtTrId("settings.provider.waysHeader"),
                                            {newAlternative(Symbol::computer, qtTrId("settings.provider.wayLocal"),
                                                            qtTrId("settings.provider.wayLocalSteps")),
                                             newAlternative(Symbol::key, qtTrId("settings.provider.wayCloud"),
                                                            qtTrId("settings.provider.wayCloudSteps"))}));
}

void ModelAlternatives::setReason(const QString& reason)
{
    m_reason->setText(reason);
}
