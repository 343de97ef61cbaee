/*
 * Wraps the guide's content in a window with a minimum size, and passes on the publisher whose
 * website the footer opens.
 */
#include "guide/UserGuideWindowController.h"

#include "guide/UserGuideContentView.h"

#include <QVBoxLayout>

using namespace Qt::StringLiterals;

UserGuideWindowController& UserGuideWindowController::shared()
{
    // Created on the first call and never deleted, so no widget is destroyed during static
    // cleanup.
    static auto* const instance = new UserGuideWindowController;
    return *instance;
}

UserGuideWindowController::UserGuideWindowController(const UpdateSource& publisher)
    : WindowController(u"userGuide"_s, {900, 650})
{
    setWindowTitle(qtTrId("userGuide.windowTitle"));
    setMinimumSize(700, 500);
    auto* contentView = new UserGuideContentView(publisher);
    auto* column = new QVBoxLayout(this);
    column->addWidget(contentView);
    setFirstField(contentView);
}
