#include "ui/labels/StoreNotice.h"

#include "base/AppPaths.h"
#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"

#include <QHBoxLayout>

namespace {
QString explanationFor(StoreState state)
{
    switch (state) {
    case StoreState::fine:
        return {};
    case StoreState::locked:
        return qtTrId("store.locked");
    case StoreState::keyDamaged:
        return qtTrId("store.keyDamaged").arg(AppPaths::supportDirectory());
    case StoreState::keyNotSaved:
        return qtTrId("store.keyNotSaved").arg(AppPaths::supportDirectory());
    case StoreState::unreadable:
        return qtTrId("store.unreadable").arg(AppPaths::supportDirectory());
    case StoreState::otherKey:
        return qtTrId("store.otherKey");
    case StoreState::incomplete:
        return qtTrId("store.incomplete").arg(AppPaths::supportDirectory());
    case StoreState::notSaving:
        return qtTrId("store.notSaving");
    }
    Q_UNREACHABLE();
}
} // namespace

StoreNotice::StoreNotice(QWidget* parent)
    : DynamicBackgroundView(Theme::Color::warning.withOpacity(0.1), Theme::controlRadius, parent),
      m_explanation(new Label({}, Theme::Text::caption, Label::Tone::normal)),
      m_retryButton(new Button(qtTrId("common.tryAgain"))), m_discardButton(new Button(qtTrId("common.remove")))
{
    m_retryButton->setAutoDefault(false);
    m_discardButton->setAutoDefault(false);
    connect(m_retryButton, &Button::clicked, this, &StoreNotice::retryRequested);
    connect(m_discardButton, &Button::clicked, this, &StoreNotice::discardRequested);

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(Theme::step * 3, Theme::step * 2, Theme::step * 2, Theme::step * 2);
    row->setSpacing(Theme::step * 3);
    row->addWidget(new SymbolView(Symbol::warning, 16, Theme::Color::warning));
    row->addWidget(m_explanation, 1);
    row->addWidget(m_retryButton);
    row->addWidget(m_discardButton);
}

void StoreNotice::setState(StoreState state)
{
    m_explanation->setText(explanationFor(state));
    m_retryButton->setVisible(state != StoreState::incomplete);
    m_discardButton->setVisible(state == StoreState::incomplete || state == StoreState::otherKey);
    // Don't show the notice before it has a parent, because it would open as a separate window.
    if (state == StoreState::fine || parentWidget())
        setVisible(state != StoreState::fine);
}
