/*
 * Lets the user choose between three kinds of app and reports the choice through picked, without
 * writing it to the request.
 */
#include "wizard/groups/AppTypeGroup.h"

#include "wizard/groups/DescribedBox.h"

AppTypeGroup::AppTypeGroup() : m_typeBox(new OptionBox<AppType>)
{
    m_typeBox->offer({AppType::mobileApp, AppType::backendOnly, AppType::fullStack});
    m_typeBox->setTitle(AppType::backendOnly, qtTrId("codeGen.boxBackend"));
    m_typeBox->setValue(AppType::fullStack);
    // The field's label belongs to the DescribedBox around this box, so the box needs a name of
    // its own for screen readers.
    m_typeBox->setAccessibleName(qtTrId("codeGen.typeLabel"));
    addField(qtTrId("codeGen.typeLabel"),
             new DescribedBox(m_typeBox, {{AppType::mobileApp, QT_TRID_NOOP("codeGen.appTypeMobileDescription")},
                                          {AppType::backendOnly, QT_TRID_NOOP("codeGen.appTypeBackendDescription")},
                                          {AppType::fullStack, QT_TRID_NOOP("codeGen.appTypeFullStackDescription")}}));
    // activated is emitted only when the user chooses, so loadData can set the value without
    // emitting picked.
    connect(m_typeBox, &QComboBox::activated, this, [this] { Q_EMIT picked(m_typeBox->value()); });
}
