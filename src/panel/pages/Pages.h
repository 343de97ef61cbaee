#pragma once

class QWidget;

// Each makes a page of the settings that shows what is stored now and follows later changes.
QWidget* newAIProviderPage();
QWidget* newJudgmentPage();
QWidget* newSystemPage();
