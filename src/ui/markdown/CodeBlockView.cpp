#include "ui/markdown/CodeBlockView.h"

#include "config/ProgrammingLanguage.h"
#include "platform/Pasteboard.h"
#include "ui/Button.h"
#include "ui/Label.h"
#include "ui/markdown/CodeText.h"
#include "ui/Symbol.h"

#include <QPointer>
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

Task<> copy(QString code, QPointer<Button> button)
{
    if (!co_await Pasteboard::shared().setText(code) || !button)
        co_return;
    button->setText(qtTrId("common.copied"));
    co_await sleepFor(1s);
    if (button)
        button->setText(qtTrId("common.copy"));
}

} // namespace

CodeBlockView::CodeBlockView(const QString& code, const QString& language, TextSelection& selection, QWidget* parent)
    : DynamicBackgroundView(Theme::Color::window, Theme::controlRadius, parent)
{
    auto* name = new Label(languageName(language), Theme::Text::caption);
    auto* button = new Button(qtTrId("common.copy"), Button::Kind::quiet);
    button->setIcon(icon(Symbol::copy));
    button->setFont(Theme::font(Theme::Text::caption));
    connect(button, &Button::clicked, this, [code, button] { start(copy(code, button), "copying code"); });

    auto* header = new QHBoxLayout;
    header->addWidget(name, 1);
    header->addWidget(button);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(Theme::step * 3, Theme::step, Theme::step * 3, Theme::step * 3);
    layout->setSpacing(Theme::step);
    layout->addLayout(header);
    layout->addWidget(new CodeText(code, selection));
}
