/*
 * Puts a short description above the settings view, which works on the shared RAGManager.
 */
#include "knowledge/RAGManager.h"
#include "panel/knowledge/RAGSettingsView.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"

QWidget* newKnowledgePage()
{
    return SettingsPage::page({
        SettingsPage::text(qtTrId("rag.description")),
        new RAGSettingsView(RAGManager::shared()),
    });
}
