#include "ui/markdown/CodeBlockView.h"

#include "config/ProgrammingLanguage.h"
#include "platform/Pasteboard.h"
#include "ui/Label.h"
#include "ui/markdown/CodeText.h"
#include "ui/Symbol.h"

#include <QPointer>
#include <QToolButton>
#include <QVBoxLayout>

namespace {

/// "cpp" is C++ to people; names that nobody knows stay as they are.
QString languageName(const QString& language)
{
    const QStringView known = displayName(programmingLanguageFrom(language));
    return known.isEmpty() ? language : known.toString();
}

Task<> copy(QString code, QPointer<QToolButton> button)
{
    if (!co_await Pasteboard::shared().setText(code) || !button)
        co_return;
    button->setText(qtTrId("common.copied"));
    co_await sleepFor(1s);
    if (button)
        button->setText(qtTrId("common.copy"));
}

} // namespace

CodeBlockView::CodeBlockView(const QString& code, const QString& language, QWidget* parent)
    : DynamicBackgroundView(Theme::Color::window, Theme::controlRadius, parent)
{
    auto* name = new Label(languageName(language), Theme::Text::caption);
    auto* button = new QToolButton;
    button->setText(qtTrId("common.copy"));
    button->setIcon(icon(Symbol::copy));
    button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    button->setFont(Theme::font(Theme::Text::caption));
    connect(button, &QToolButton::clicked, this, [code, button] { start(copy(code, button), "copying code"); });

    auto* header = new QHBoxLayout;
    header->addWidget(name, 1);
    header->addWidget(button);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(Theme::step * 3, Theme::step, Theme::step, Theme::step * 3);
    layout->setSpacing(Theme::step);
    layout->addLayout(header);
    layout->addWidget(new CodeText(code));
}
