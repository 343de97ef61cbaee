#pragma once

#include "wizard/groups/FieldGroup.h"
#include "wizard/groups/OptionBox.h"

#include <QMap>

class QCheckBox;

/// The language of a script, and the systems that it has to run on.
class ScriptGroup : public FieldGroup
{
public:
    ScriptGroup();

    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    QWidget* newSystemBoxes();

    OptionBox<ScriptLanguage>* const m_language;
    QMap<TargetOS, QCheckBox*> m_systemBoxes;
};
