#pragma once

#include "wizard/groups/FieldGroup.h"

/// The kind of app, and the groups for that kind below it.
class ApplicationGroup : public FieldGroup
{
    Q_OBJECT

public:
    ApplicationGroup();

    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

Q_SIGNALS:
    void appTypeChanged(AppType type);

private:
    void showGroupsOf(AppType type);

    AppType m_type = AppType::fullStack;
    QList<std::pair<QWidget*, QList<AppType>>> m_optionalGroups; ///< each with the kinds of apps that need it
};
