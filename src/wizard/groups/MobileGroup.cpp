/*
 * Lets the user pick a mobile framework and enter a bundle identifier, and copies both between the
 * widgets and a CodeGenerationRequest. Loading generates the suggested identifier on a copy of the
 * request, so the suggestion appears in the field but reaches the request itself only through
 * saveData().
 */
#include "wizard/groups/MobileGroup.h"

#include "wizard/groups/DescribedBox.h"

#include <QLineEdit>

MobileGroup::MobileGroup() : m_framework(new OptionBox<MobileFramework>), m_bundleId(new QLineEdit)
{
    m_framework->setAccessibleName(qtTrId("codeGen.mobileFramework"));
    m_bundleId->setPlaceholderText(qtTrId("codeGen.bundleIdPlaceholder"));
    addField(qtTrId("codeGen.mobileFramework"),
             new DescribedBox(m_framework,
                              {{MobileFramework::flutter, QT_TRID_NOOP("codeGen.frameworkFlutterDescription")},
                               {MobileFramework::swiftUI, QT_TRID_NOOP("codeGen.frameworkSwiftUIDescription")}}));
    addField(qtTrId("codeGen.bundleId"), m_bundleId);
}

QWidget* MobileGroup::missingInput() const
{
    return m_bundleId->text().isEmpty() ? m_bundleId : nullptr;
}

void MobileGroup::saveData(CodeGenerationRequest& request) const
{
    request.mobileFramework = m_framework->value();
    // The framework is saved for every app type, but the identifier only for a mobile app.
    // Otherwise, the suggestion in the field would end up in requests for other kinds of apps.
    if (request.appType == AppType::mobileApp)
        request.bundleId = m_bundleId->text();
}

void MobileGroup::loadData(const CodeGenerationRequest& request)
{
    CodeGenerationRequest suggestedRequest = request;
    suggestedRequest.generateBundleId();
    m_framework->setValue(request.mobileFramework);
    m_bundleId->setText(suggestedRequest.bundleId);
}
