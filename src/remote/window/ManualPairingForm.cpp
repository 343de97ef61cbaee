/*
 * Collects the values of a pairing code by hand and hands them out as a payload. Each field is
 * tied to the pair button, which is enabled while all of them have text, and a click on it emits
 * `submitted`. The receiver then calls `payload`, which checks the port but passes the other
 * values on merely trimmed.
 */
#include "remote/window/ManualPairingForm.h"

#include "remote/PairedHostPairing.h"
#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "ui/Symbol.h"

#include <QLineEdit>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {

QString valueOf(const QLineEdit* field)
{
    return field->text().trimmed();
}

} // namespace

// The button is made before the fields, because `addField` connects them to it.
ManualPairingForm::ManualPairingForm() : m_pairButton(new Button(qtTrId("remote.form.pair"), Button::Kind::primary))
{
    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step);
    column->addWidget(new Label(qtTrId("remote.form.title"), Theme::Text::heading));
    column->addWidget(new Label(qtTrId("remote.form.explanation"), Theme::Text::caption));
    m_hostField = addField(qtTrId("remote.form.host"), qtTrId("remote.form.host.placeholder"));
    m_portField = addField(qtTrId("pairing.port"), qtTrId("remote.form.port.placeholder"));
    m_tokenField = addField(qtTrId("pairing.token"), qtTrId("remote.form.token.placeholder"));
    m_certFingerprintField = addField(qtTrId("pairing.certFingerprint"), u"sha256:…"_s);
    m_macPubkeyFingerprintField = addField(qtTrId("pairing.keyFingerprint"), u"sha256:…"_s);
    column->addSpacing(Theme::step * 2);
    column->addWidget(m_pairButton);

    // Changing the text runs the check from `addField`. The other fields are still empty, so the
    // button starts out disabled.
    m_portField->setText(u"11435"_s);
    m_pairButton->setIcon(icon(Symbol::link));
    m_pairButton->setAutoDefault(false);
    connect(m_pairButton, &Button::clicked, this, &ManualPairingForm::submitted);
}

QLineEdit* ManualPairingForm::addField(const QString& label, const QString& placeholder)
{
    auto* field = new QLineEdit;
    field->setAccessibleName(label);
    field->setPlaceholderText(placeholder);
    auto* caption = new Label(label, Theme::Text::caption);
    caption->setContentsMargins(0, Theme::step, 0, 0);
    // Needs the layout that the constructor has set. Adding a field to it makes the field a child
    // of this form, and that is how `findChildren` finds it.
    layout()->addWidget(caption);
    layout()->addWidget(field);
    // A disabled button ignores `click`, so Return can't submit an incomplete form.
    connect(field, &QLineEdit::returnPressed, m_pairButton, &Button::click);
    connect(field, &QLineEdit::textChanged, this, [this] {
        // Looks at trimmed text, so a field with nothing but spaces counts as empty.
        m_pairButton->setEnabled(std::ranges::none_of(findChildren<QLineEdit*>(), &QString::isEmpty, valueOf));
    });
    return field;
}

void ManualPairingForm::setAddress(const ServiceAddress& address)
{
    m_hostField->setText(address.host);
    m_portField->setText(QString::number(address.port));
    m_tokenField->setFocus();
}

void ManualPairingForm::selectToken()
{
    if (m_tokenField->text().isEmpty())
        return;
    m_tokenField->setFocus();
    m_tokenField->selectAll();
}

PairedHostPairingPayload ManualPairingForm::payload() const
{
    // Text that isn't a number gives 0, and so does a number too large for the type, so the range
    // check rejects both. 65535 passes and 65536 throws.
    const qint64 port = valueOf(m_portField).toLongLong();
    if (port < 1 || port > 65535)
        throw HostPairingError(qtTrId("remote.form.badPort"));
    return {.host = valueOf(m_hostField),
            .port = port,
            .pairing_token = valueOf(m_tokenField),
            .mac_pubkey_fingerprint = valueOf(m_macPubkeyFingerprintField),
            .cert_fingerprint = valueOf(m_certFingerprintField),
            .mode = u"lan"_s};
}
