#pragma once

#include "wizard/groups/FieldGroup.h"
#include "wizard/groups/OptionBox.h"

/// The kind of app. It doesn't save the choice: the page that handles `picked` does that.
class AppTypeGroup : public FieldGroup
{
    Q_OBJECT

public:
    AppTypeGroup();

    void loadData(const CodeGenerationRequest& request) override { m_typeBox->setValue(request.appType); }

Q_SIGNALS:
    void picked(AppType type);

private:
    OptionBox<AppType>* const m_typeBox;
};
