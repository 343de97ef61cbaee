#pragma once

#include "wizard/groups/FieldGroup.h"
#include "wizard/groups/OptionBox.h"

/// The kind of app. It doesn't save the choice: whoever handles `picked` puts it into the request.
class AppTypeGroup : public FieldGroup
{
    Q_OBJECT

public:
    AppTypeGroup();

    void loadData(const CodeGenerationRequest& request) override { m_type->setValue(request.appType); }

Q_SIGNALS:
    void picked(AppType type);

private:
    OptionBox<AppType>* const m_type;
};
