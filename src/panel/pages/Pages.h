#pragma once

class QWidget;

// Each function creates a page that shows the current settings and follows later changes.
QWidget* newQuickActionsPage();
QWidget* newAIProviderPage();
QWidget* newKnowledgePage();
QWidget* newUserMemoryPage();
QWidget* newAutomationPage();
QWidget* newWritingCoachPage();
QWidget* newJudgmentPage();
QWidget* newMCPServersPage();
QWidget* newLLMHostPage();
QWidget* newClipboardPage();
QWidget* newSystemPage();
