#include "panel/host/AddressRow.h"

#include "panel/host/HostRow.h"
#include "ui/controls/CopyButton.h"
#include "ui/labels/Label.h"

#include <QVBoxLayout>

AddressRow::AddressRow(Symbol symbol, const QString& label, const QList<QWidget*>& controls)
    : m_address(new Label), m_hint(new Label({}, Theme::Text::caption)),
      m_error(new Label({}, Theme::Text::caption, Label::Tone::danger)), m_copyButtonSlot(new QWidget)
{
    m_address->setTextInteractionFlags(Qt::TextSelectableByMouse);
    new QVBoxLayout(m_copyButtonSlot);
    auto* column = new QVBoxLayout(this);
    column->addWidget(new HostRow(symbol, {new Label(label), m_address, m_hint, m_error},
                                  QList<QWidget*>{m_copyButtonSlot} + controls));
    setAddress({});
    setError({});
}

void AddressRow::setAddress(const QString& address)
{
    const bool isKnown = !address.isEmpty();
    m_address->setText(isKnown ? address : qtTrId("llmHost.unavailable"));
    m_address->setFont(Theme::font(isKnown ? Theme::Text::monospaced : Theme::Text::body));
    m_address->setTone(isKnown ? Label::Tone::normal : Label::Tone::secondary);
    delete m_copyButtonSlot->findChild<CopyButton*>();
    if (isKnown)
        m_copyButtonSlot->layout()->addWidget(new CopyButton(address));
    m_copyButtonSlot->setVisible(isKnown);
}

void AddressRow::setHint(const QString& hint)
{
    m_hint->setText(hint);
}

void AddressRow::setError(const QString& error)
{
    m_error->setText(error);
    m_error->setHidden(error.isEmpty());
}
