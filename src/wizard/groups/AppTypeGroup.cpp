#include "wizard/groups/AppTypeGroup.h"

#include "wizard/groups/DescribedBox.h"

AppTypeGroup::AppTypeGroup() : m_type(new OptionBox<AppType>)
{
    m_type->offer({AppType::mobileApp, AppType::backendOnly, AppType::fullStack});
    m_type->setTitle(AppType::backendOnly, qtTrId("codeGen.boxBackend"));
    m_type->setValue(AppType::fullStack);
    m_type->setAccessibleName(qtTrId("codeGen.typeLabel"));
    addField(qtTrId("codeGen.typeLabel"),
             new DescribedBox(m_type, {{AppType::mobileApp, QT_TRID_NOOP("codeGen.appTypeMobileDescription")},
                                       {AppType::backendOnly, QT_TRID_NOOP("codeGen.appTypeBackendDescription")},
                                       {AppType::fullStack, QT_TRID_NOOP("codeGen.appTypeFullStackDescription")}}));
    connect(m_type, &QComboBox::activated, this, [this] { Q_EMIT picked(m_type->value()); });
}
