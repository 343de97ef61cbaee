/*
 * Puts a caption below a combo box and updates it whenever the value changes, whether by the user
 * or by code.
 */
#include "wizard/groups/DescribedBox.h"

#include "ui/labels/Label.h"

#include <QVBoxLayout>

DescribedBox::DescribedBox(QComboBox* box, const std::function<const char*()>& descriptionId)
{
    auto* description = new Label({}, Theme::Text::caption);
    box->setMinimumWidth(Theme::step * 60);
    auto* column = new QVBoxLayout(this);
    column->addWidget(box, 0, Qt::AlignLeading);
    column->addWidget(description);
    setFocusProxy(box);

    // Copies descriptionId, since the function passed in is a temporary that is gone once the
    // constructor returns.
    const auto describe = [=] {
        const char* id = descriptionId();
        description->setText(id ? qtTrId(id) : QString());
    };
    connect(box, &QComboBox::currentIndexChanged, this, describe);
    describe();
}
