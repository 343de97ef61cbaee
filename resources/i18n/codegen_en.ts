<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="codeGen.analyzingRequirements"><source>Analyzing requirements...</source><translation>Analyzing requirements...</translation></message>
<message id="codeGen.buildAttempt"><source>Build attempt #%1...</source><translation>Build attempt #%1...</translation></message>
<message id="codeGen.checkingConnection"><source>Checking Connection</source><translation>Checking Connection</translation></message>
<message id="codeGen.creatingFolder"><source>Creating project directory...</source><translation>Creating project directory...</translation></message>
<message id="codeGen.designingModels"><source>Designing data models...</source><translation>Designing data models...</translation></message>
<message id="codeGen.designingScreens"><source>Designing screens...</source><translation>Designing screens...</translation></message>
<message id="codeGen.determiningStructure"><source>Determining project structure...</source><translation>Determining project structure...</translation></message>
<message id="codeGen.finalizing"><source>Finalizing</source><translation>Finalizing</translation></message>
<message id="codeGen.finalizingPart"><source>Finalizing %1</source><translation>Finalizing %1</translation></message>
<message id="codeGen.generatingCode"><source>Generating Code</source><translation>Generating Code</translation></message>
<message id="codeGen.generatingDocumentation"><source>Generating documentation...</source><translation>Generating documentation...</translation></message>
<message id="codeGen.generatingFile"><source>Generating file %1 of %2...</source><translation>Generating file %1 of %2...</translation></message>
<message id="codeGen.generatingPart"><source>%1 Generation</source><translation>%1 Generation</translation></message>
<message id="codeGen.initializingProject"><source>Installing dependencies...</source><translation>Installing dependencies...</translation></message>
<message id="codeGen.job.badAppName"><source>appName "%1" has no letter or digit, and files are named after it.</source><translation>appName "%1" has no letter or digit, and files are named after it.</translation></message>
<message id="codeGen.job.badEntity"><source>Each of the entities needs a name and at least one field with a name and a type.</source><translation>Each of the entities needs a name and at least one field with a name and a type.</translation></message>
<message id="codeGen.job.badScreen"><source>Each of the screens needs a name.</source><translation>Each of the screens needs a name.</translation></message>
<message id="codeGen.job.badTestId"><source>testId must be the name of one folder that doesn't begin with a dot.</source><translation>testId must be the name of one folder that doesn't begin with a dot.</translation></message>
<message id="codeGen.job.badType"><source>%1's field %2 has no known type: "%3". It can be string, long text, number, boolean, date, the name of an entity, or that in brackets for a list.</source><translation>%1's field %2 has no known type: "%3". It can be string, long text, number, boolean, date, the name of an entity, or that in brackets for a list.</translation></message>
<message id="codeGen.job.done"><source>The project is in %1.</source><translation>The project is in %1.</translation></message>
<message id="codeGen.job.doneWithReadme"><source>The project is in %1. Its %2 tells how to start it.</source><translation>The project is in %1. Its %2 tells how to start it.</translation></message>
<message id="codeGen.job.kept"><source>Set aside, and no longer part of the project: %1</source><translation>Set aside, and no longer part of the project: %1</translation></message>
<message id="codeGen.job.noFlag"><source>%1 must be true or false.</source><translation>%1 must be true or false.</translation></message>
<message id="codeGen.job.noList"><source>%1 must be a list.</source><translation>%1 must be a list.</translation></message>
<message id="codeGen.job.noText"><source>%1 must be a text.</source><translation>%1 must be a text.</translation></message>
<message id="codeGen.job.noSettings"><source>%1 holds a project from before its settings were kept. Add them to the job, with its "appType" first.</source><translation>%1 holds a project from before its settings were kept. Add them to the job, with its "appType" first.</translation></message>
<message id="codeGen.job.notChanged"><source>The model gave no usable answer about these files, which stay as they were: %1</source><translation>The model gave no usable answer about these files, which stay as they were: %1</translation></message>
<message id="codeGen.job.removed"><source>No longer part of the project, and removed: %1</source><translation>No longer part of the project, and removed: %1</translation></message>
<message id="codeGen.job.unknownField"><source>There is no field %1. There are %2.</source><translation>There is no field %1. There are %2.</translation></message>
<message id="codeGen.job.unknownOption"><source>%1 has no option "%2". It has %3.</source><translation>%1 has no option "%2". It has %3.</translation></message>
<message id="codeGen.minutes" numerus="yes"><source>%n minutes</source><translation><numerusform>%n minute</numerusform><numerusform>%n minutes</numerusform></translation></message>
<message id="codeGen.minutesAndSeconds"><source>%1m %2s</source><translation>%1m %2s</translation></message>
<message id="codeGen.mobileScope"><source>The app works while it is open, on one device. It sends no notifications, takes no photos and shares nothing.</source><translation>The app works while it is open, on one device. It sends no notifications, takes no photos and shares nothing.</translation></message>
<message id="codeGen.modelApproval"><source>Model Approval</source><translation>Model Approval</translation></message>
<message id="codeGen.noGenerator"><source>Quorin has no generator for projects of the kind "%1".</source><translation>Quorin has no generator for projects of the kind "%1".</translation></message>
<message id="codeGen.noLongerTexts"><source>No longer texts: %1. What doesn't fit there isn't shown, and stays stored.</source><translation>No longer texts: %1. What doesn't fit there isn't shown, and stays stored.</translation></message>
<message id="codeGen.noSuchScreen"><source>%1 navigates to '%2' which doesn't exist</source><translation>%1 navigates to '%2' which doesn't exist</translation></message>
<message id="codeGen.nothingChanged"><source>The last order has changed nothing that the app keeps.</source><translation>The last order has changed nothing that the app keeps.</translation></message>
<message id="codeGen.notShown"><source>No longer shown: %1. Their records stay; order them by that name to have them back.</source><translation>No longer shown: %1. Their records stay; order them by that name to have them back.</translation></message>
<message id="codeGen.notShownOnPhones"><source>No longer shown: %1. What people have entered there stays on the device, in a copy.</source><translation>No longer shown: %1. What people have entered there stays on the device, in a copy.</translation></message>
<message id="codeGen.parsingModel"><source>Parsing data model...</source><translation>Parsing data model...</translation></message>
<message id="codeGen.planningApi"><source>Planning API architecture...</source><translation>Planning API architecture...</translation></message>
<message id="codeGen.planningPhase"><source>Planning</source><translation>Planning</translation></message>
<message id="codeGen.runningBuild"><source>Running build validation...</source><translation>Running build validation...</translation></message>
<message id="codeGen.removedScreens"><source>Removed screens: %1.</source><translation>Removed screens: %1.</translation></message>
<message id="codeGen.scope"><source>It keeps %1. What follows from them, such as a total or what is overdue, it doesn't work out.</source><translation>It keeps %1. What follows from them, such as a total or what is overdue, it doesn't work out.</translation></message>
<message id="codeGen.seconds" numerus="yes"><source>%n seconds</source><translation><numerusform>%n second</numerusform><numerusform>%n seconds</numerusform></translation></message>
<message id="codeGen.fieldOf"><source>%1 of %2</source><translation>%1 of %2</translation></message>
<message id="codeGen.settingUp"><source>Setting Up Project</source><translation>Setting Up Project</translation></message>
<message id="codeGen.settingUpPart"><source>Setting up %1 project...</source><translation>Setting up %1 project...</translation></message>
<message id="codeGen.spring.badPackage"><source>"%1" is not the name of a Java package</source><translation>"%1" is not the name of a Java package</translation></message>
<message id="codeGen.spring.extractionFailed"><source>Failed to extract zip file: </source><translation>Failed to extract zip file: </translation></message>
<message id="codeGen.spring.invalidZipFile"><source>The selected file is not a valid zip archive</source><translation>The selected file is not a valid zip archive</translation></message>
<message id="codeGen.spring.link"><source>%1 is a link</source><translation>%1 is a link</translation></message>
<message id="codeGen.spring.missingBuildFile"><source>No pom.xml or build.gradle found in the zip file</source><translation>No pom.xml or build.gradle found in the zip file</translation></message>
<message id="codeGen.spring.missingProjectRoot"><source>Could not find project root directory in zip</source><translation>Could not find project root directory in zip</translation></message>
<message id="codeGen.spring.noApplication"><source>no Java class is marked @SpringBootApplication</source><translation>no Java class is marked @SpringBootApplication</translation></message>
<message id="codeGen.spring.noFolder"><source>Could not create temp directory: %1</source><translation>Could not create temp directory: %1</translation></message>
<message id="codeGen.spring.noSpringBoot"><source>the build file does not name Spring Boot 3 or later</source><translation>the build file does not name Spring Boot 3 or later</translation></message>
<message id="codeGen.spring.parseFailure"><source>Failed to parse project configuration: </source><translation>Failed to parse project configuration: </translation></message>
<message id="codeGen.spring.tooLarge"><source>it holds more than 50 MB</source><translation>it holds more than 50 MB</translation></message>
<message id="codeGen.summaryNotGenerated"><source>Could not be generated: %1</source><translation>Could not be generated: %1</translation></message>
<message id="codeGen.validatingProject"><source>Checking Project</source><translation>Checking Project</translation></message>
<message id="codeGen.startBackendAgain"><source>Start the backend again: one that is running since before this order drops what is new.</source><translation>Start the backend again: one that is running since before this order drops what is new.</translation></message>
<message id="codeGen.startBackendWithSettings"><source>If you have changed a setting of the job, start the backend again.</source><translation>If you have changed a setting of the job, start the backend again.</translation></message>
<message id="codeGen.verifyingService"><source>Verifying AI service...</source><translation>Verifying AI service...</translation></message>
<message id="codeGen.waitingForApproval"><source>Waiting for your approval...</source><translation>Waiting for your approval...</translation></message>
<message id="codeGen.withLogins"><source>Whoever logs in sees and changes everything.</source><translation>Whoever logs in sees and changes everything.</translation></message>
<message id="codeGen.withoutBackend"><source>It has pages for %1, but no backend yet, and saves nothing. The setting "appType": "fullStack" in the job makes one.</source><translation>It has pages for %1, but no backend yet, and saves nothing. The setting "appType": "fullStack" in the job makes one.</translation></message>
<message id="codeGen.withoutLogins"><source>Nobody has to log in: whoever can open it sees and changes everything. The setting "includeAuth": true in the job brings logins.</source><translation>Nobody has to log in: whoever can open it sees and changes everything. The setting "includeAuth": true in the job brings logins.</translation></message>
<message id="screenPattern.adminCrud.name"><source>Admin CRUD Panel</source><translation>Admin CRUD Panel</translation></message>
<message id="screenPattern.analyticsDashboard.name"><source>Analytics Dashboard</source><translation>Analytics Dashboard</translation></message>
<message id="screenPattern.converter.name"><source>Two-Way Converter</source><translation>Two-Way Converter</translation></message>
<message id="screenPattern.crudList.name"><source>List &amp; Detail</source><translation>List &amp; Detail</translation></message>
<message id="screenPattern.dashboard.name"><source>Dashboard</source><translation>Dashboard</translation></message>
<message id="screenPattern.ecommerce.name"><source>E-Commerce</source><translation>E-Commerce</translation></message>
<message id="screenPattern.mediaGallery.name"><source>Media Gallery</source><translation>Media Gallery</translation></message>
<message id="screenPattern.onboarding.name"><source>Onboarding Flow</source><translation>Onboarding Flow</translation></message>
<message id="screenPattern.settings.name"><source>Settings &amp; Preferences</source><translation>Settings &amp; Preferences</translation></message>
<message id="screenPattern.singleScreen.name"><source>Single Screen Utility</source><translation>Single Screen Utility</translation></message>
<message id="screenPattern.socialFeed.name"><source>Social Feed</source><translation>Social Feed</translation></message>
</context>
</TS>
