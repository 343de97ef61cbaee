/*
 * Centers an icon, a title and a quieter hint in whatever space the view gets.
 */
#include "chat/window/conversation/ChatWelcomeView.h"

#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"

#include <QVBoxLayout>

ChatWelcomeView::ChatWelcomeView(QWidget* parent) : QWidget(parent)
{
    auto* layout = new QVBoxLayout(this);
    layout->setSpacing(Theme::step * 2);
    // Together with the stretch at the end, this splits the spare height equally, which keeps the
    // group in the vertical middle.
    layout->addStretch();
    layout->addWidget(new SymbolView(Symbol::assistant, 32, Theme::Color::iconTint), 0, Qt::AlignHCenter);
    layout->addSpacing(Theme::step);
    for (auto* text : {new Label(qtTrId("chat.startConversation"), Theme::Text::title),
                       new Label(qtTrId("chat.askAnything"), Theme::Text::body, Label::Tone::secondary)}) {
        text->setAlignment(Qt::AlignCenter);
        layout->addWidget(text);
    }
    layout->addStretch();
}
