/*
 * Checks that the sidebar's label for an empty search result follows new conversations while the
 * search text stays the same.
 */
#include "chat/window/history/ChatHistorySidebarView.h"

#include "ui/controls/SearchField.h"
#include "ui/labels/Label.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ChatHistorySidebarViewTest, SaysIfNoChatMatches)
{
    ChatHistorySidebarView sidebar;
    const auto* const noMatch = sidebar.findChild<Label*>();
    auto* const search = sidebar.findChild<SearchField*>();
    search->setText(u"soup"_s);
    sidebar.setConversations({{.aiSummary = u"Bread"_s}});
    // The sidebar is never shown, so isVisible would be false in both cases. isVisibleTo tells
    // whether the label would appear with it.
    EXPECT_TRUE(noMatch->isVisibleTo(&sidebar));
    sidebar.setConversations({{.aiSummary = u"Soup"_s}});
    EXPECT_FALSE(noMatch->isVisibleTo(&sidebar));
}
