#pragma once

class QWidget;

// Each makes a page of the settings that shows what is stored now and follows later changes.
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
