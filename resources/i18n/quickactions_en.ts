<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="aiService.unavailable.translation"><source>Please configure an AI provider in Settings to translate text.</source><translation>Please configure an AI provider in Settings to translate text.</translation></message>
<message id="chat.capturedText"><source>Captured Text</source><translation>Captured Text</translation></message>
<message id="quickActions.emptyAnswer"><source>The model's answer is empty.</source><translation>The model's answer is empty.</translation></message>
<message id="quickActions.explainFailed"><source>Couldn't Explain This</source><translation>Couldn't Explain This</translation></message>
<message id="quickActions.fixFailed"><source>Couldn't Fix the Code</source><translation>Couldn't Fix the Code</translation></message>
<message id="quickActions.progress.explaining"><source>Explaining…</source><translation>Explaining…</translation></message>
<message id="quickActions.progress.fixing"><source>Fixing code…</source><translation>Fixing code…</translation></message>
<message id="quickActions.progress.generatingReadme"><source>Generating README…</source><translation>Generating README…</translation></message>
<message id="quickActions.progress.processing"><source>Processing…</source><translation>Processing…</translation></message>
<message id="quickActions.progress.translating"><source>Translating…</source><translation>Translating…</translation></message>
<message id="quickActions.translate"><source>Translate</source><translation>Translate</translation></message>
<message id="readme.chooseFolder.button"><source>Select</source><translation>Select</translation></message>
<message id="readme.chooseFolder.title"><source>Select the project folder for README generation</source><translation>Select the project folder for README generation</translation></message>
<message id="readme.failed.message"><source>Could not generate README: %1</source><translation>Could not generate README: %1</translation></message>
<message id="readme.failed.title"><source>Generation Failed</source><translation>Generation Failed</translation></message>
<message id="readme.generated.message"><source>Successfully created %1 in your project.</source><translation>Successfully created %1 in your project.</translation></message>
<message id="readme.generated.title"><source>README Generated</source><translation>README Generated</translation></message>
<message id="readme.noModel"><source>Please configure an AI provider in Settings to generate README files.</source><translation>Please configure an AI provider in Settings to generate README files.</translation></message>
<message id="readme.noProject.message"><source>Could not determine the project directory. Please open a project in your IDE.</source><translation>Could not determine the project directory. Please open a project in your IDE.</translation></message>
<message id="readme.noProject.title"><source>Project Not Found</source><translation>Project Not Found</translation></message>
<message id="readme.routeFailed.message"><source>Error: %1</source><translation>Error: %1</translation></message>
<message id="readme.routeFailed.title"><source>README Generation Failed</source><translation>README Generation Failed</translation></message>
<message id="translation.failed.message"><source>Could not translate the text: %1</source><translation>Could not translate the text: %1</translation></message>
<message id="translation.failed.title"><source>Translation Failed</source><translation>Translation Failed</translation></message>
<message id="translation.language.message"><source>Enter the target language (e.g., Spanish, Japanese, French):</source><translation>Enter the target language (e.g., Spanish, Japanese, French):</translation></message>
<message id="translation.language.placeholder"><source>Target language</source><translation>Target language</translation></message>
<message id="translation.noLanguage.message"><source>Include the language in your request, as in “translate this to French.”</source><translation>Include the language in your request, as in “translate this to French.”</translation></message>
<message id="translation.noLanguage.title"><source>Translate to Which Language?</source><translation>Translate to Which Language?</translation></message>
</context>
</TS>
