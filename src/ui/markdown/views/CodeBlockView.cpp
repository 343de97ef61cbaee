/*
 * Stacks a header over the code, with the language's name taking the spare width beside the copy
 * button. The button gets the code as it came, while CodeText removes carriage returns from its
 * own copy.
 */
#include "ui/markdown/views/CodeBlockView.h"

#include "ui/controls/CopyButton.h"
#include "ui/labels/Label.h"
#include "ui/markdown/parsing/CodeLanguage.h"
#include "ui/markdown/views/CodeText.h"

#include <QVBoxLayout>

CodeBlockView::CodeBlockView(const QString& code, const QString& language, TextSelection& selection, QWidget* parent)
    : DynamicBackgroundView(Theme::Color::window, Theme::controlRadius, parent)
{
    const QString commonName = codeLanguageName(language);
    // A language without a common name is shown as it was written after the fence.
    auto* name = new Label(commonName.isEmpty() ? language : commonName, Theme::Text::caption);
    auto* copy = new CopyButton(code, CopyButton::Face::symbolAndText);

    auto* header = new QHBoxLayout;
    header->addWidget(name, 1);
    header->addWidget(copy);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(Theme::step * 3, Theme::step, Theme::step * 3, Theme::step * 3);
    layout->setSpacing(Theme::step);
    layout->addLayout(header);
    layout->addWidget(new CodeText(code, selection));
}
