#include "wizard/PageOrder.h"

using enum WizardPage;

QList<WizardPage> PageOrder::pagesFor(AppType type)
{
    switch (type) {
    case AppType::script:
        return {description, techStack, outputPath, scriptDetail};
    case AppType::mobileApp:
        return {description, mobile, outputPath, modelApproval, screenApproval, generate};
    case AppType::fullStack:
        return {description, appType, frontend, backend, outputPath, modelApproval, generate};
    default:
        return {description, appType, backend, outputPath, modelApproval, generate};
    }
}

void PageOrder::switchTo(AppType type)
{
    // For a mobile app, its own page replaces the one where the user chose the kind of app.
    const WizardPage page = current() == appType && type == AppType::mobileApp ? mobile : current();
    m_pages = pagesFor(type);
    m_index = std::max(0, int(m_pages.indexOf(page)));
}
