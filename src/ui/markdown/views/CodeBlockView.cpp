#include "ui/markdown/views/CodeBlockView.h"

#include "config/ProgrammingLanguage.h"
#include "ui/controls/CopyButton.h"
#include "ui/labels/Label.h"
#include "ui/markdown/views/CodeText.h"

#include <QVBoxLayout>

namespace {

/// "cpp" and "c++" are both C++; names that nobody knows stay as they are.
QString languageName(const QString& language)
{
    for (int i = 0; i < int(ProgrammingLanguage::unknown); ++i)
        if (const QStringView name = displayName(ProgrammingLanguage(i));
            name.compare(language, Qt::CaseInsensitive) == 0)
            return name.toString();
    const QStringView name = displayName(programmingLanguageFrom(language));
    return name.isEmpty() ? language : name.toString();
}

} // namespace

CodeBlockView::CodeBlockView(const QString& code, const QString& language, TextSelection& selection, QWidget* parent)
    : DynamicBackgroundView(Theme::Color::window, Theme::controlRadius, parent)
{
    auto* name = new Label(languageName(language), Theme::Text::caption);
    auto* copy = new CopyButton(code);
    copy->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);

    auto* header = new QHBoxLayout;
    header->addWidget(name, 1);
    header->addWidget(copy);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(Theme::step * 3, Theme::step, Theme::step * 3, Theme::step * 3);
    layout->setSpacing(Theme::step);
    layout->addLayout(header);
    layout->addWidget(new CodeText(code, selection));
}
