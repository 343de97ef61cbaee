#include "remote/window/ManualPairingForm.h"

#include "remote/PairedHostPairing.h"
#include "ui/controls/Button.h"
#include "ui/controls/PasteableTextField.h"
#include "ui/labels/Label.h"
#include "ui/Symbol.h"

#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {

QString valueOf(const QLineEdit* field)
{
    return field->text().trimmed();
}

} // namespace

ManualPairingForm::ManualPairingForm() : m_pair(new Button(qtTrId("remote.form.pair"), Button::Kind::primary))
{
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(Theme::step);
    column->addWidget(new Label(qtTrId("remote.form.title"), Theme::Text::heading));
    column->addWidget(new Label(qtTrId("remote.form.explanation"), Theme::Text::caption));
    m_host = addField(qtTrId("remote.form.host"), qtTrId("remote.form.host.placeholder"));
    m_port = addField(qtTrId("pairing.port"), qtTrId("remote.form.port.placeholder"));
    m_token = addField(qtTrId("pairing.token"), qtTrId("remote.form.token.placeholder"));
    m_certFingerprint = addField(qtTrId("pairing.certFingerprint"), u"sha256:…"_s);
    m_macPubkeyFingerprint = addField(qtTrId("pairing.keyFingerprint"), u"sha256:…"_s);
    column->addSpacing(Theme::step * 2);
    column->addWidget(m_pair);

    m_port->setText(u"11435"_s);
    m_pair->setIcon(icon(Symbol::link));
    m_pair->setAutoDefault(false);
    connect(m_pair, &Button::clicked, this, &ManualPairingForm::submitted);
}

QLineEdit* ManualPairingForm::addField(const QString& label, const QString& placeholder)
{
    auto* field = new PasteableTextField;
    field->setAccessibleName(label);
    field->setPlaceholderText(placeholder);
    auto* caption = new Label(label, Theme::Text::caption);
    caption->setContentsMargins(0, Theme::step, 0, 0);
    layout()->addWidget(caption);
    layout()->addWidget(field);
    connect(field, &QLineEdit::returnPressed, m_pair, &Button::click);
    connect(field, &QLineEdit::textChanged, this, [this] {
        m_pair->setEnabled(std::ranges::none_of(findChildren<QLineEdit*>(), &QString::isEmpty, valueOf));
    });
    return field;
}

void ManualPairingForm::setAddress(const ServiceAddress& address)
{
    m_host->setText(address.host);
    m_port->setText(QString::number(address.port));
    m_token->setFocus();
}

void ManualPairingForm::selectToken()
{
    if (m_token->text().isEmpty())
        return;
    m_token->setFocus();
    m_token->selectAll();
}

PairedHostPairingPayload ManualPairingForm::payload() const
{
    const qint64 port = valueOf(m_port).toLongLong();
    if (port < 1 || port > 65535)
        throw HostPairingError(qtTrId("remote.form.badPort"));
    return {.host = valueOf(m_host),
            .port = port,
            .pairing_token = valueOf(m_token),
            .mac_pubkey_fingerprint = valueOf(m_macPubkeyFingerprint),
            .cert_fingerprint = valueOf(m_certFingerprint),
            .mode = u"lan"_s};
}
