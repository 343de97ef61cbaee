/*
 * Limits the text with a validator that belongs to the field and reads `maxLength` at each check,
 * so a new limit applies from the next edit on.
 */
#include "ui/controls/PasteableTextField.h"

#include "base/text/Text.h"

#include <QValidator>

namespace {

/// Shortens the text before the change is announced.
class Limit : public QValidator
{
public:
    explicit Limit(PasteableTextField* field) : QValidator(field), m_field(field) {}

    State validate(QString& text, int& position) const override
    {
        if (m_field->maxLength() > 0) {
            text = firstCharacters(text, m_field->maxLength());
            // If a text is cut to a size of 10 while the cursor is at 12, the cursor moves to 10.
            position = qMin(position, int(text.size()));
        }
        // Too long a text is shortened, never refused.
        return Acceptable;
    }

private:
    PasteableTextField* m_field;
};

} // namespace

PasteableTextField::PasteableTextField(QWidget* parent) : QLineEdit(parent)
{
    setValidator(new Limit(this));
}

void PasteableTextField::setMaxLength(int characters)
{
    m_maxLength = characters;
}
