<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="directoryOrganizer.alreadyOrganized"><source>Already Organized</source><translation>Already Organized</translation></message>
<message id="directoryOrganizer.alreadyOrganizedMessage"><source>No changes are needed — the directory looks well-organized.</source><translation>No changes are needed — the directory looks well-organized.</translation></message>
<message id="directoryOrganizer.analyzing"><source>Analyzing with AI...</source><translation>Analyzing with AI...</translation></message>
<message id="directoryOrganizer.analyzingBatch"><source>Analyzing with AI (batch %1 of %2)...</source><translation>Analyzing with AI (batch %1 of %2)...</translation></message>
<message id="directoryOrganizer.apply"><source>Apply %1 of %2 Changes</source><translation>Apply %1 of %2 Changes</translation></message>
<message id="directoryOrganizer.applying"><source>Applying changes...</source><translation>Applying changes...</translation></message>
<message id="directoryOrganizer.duplicateOf"><source>Duplicate of %1</source><translation>Duplicate of %1</translation></message>
<message id="directoryOrganizer.duplicatesTrashed" numerus="yes"><source>%n duplicates trashed</source><translation><numerusform>%n duplicate trashed</numerusform><numerusform>%n duplicates trashed</numerusform></translation></message>
<message id="directoryOrganizer.failed" numerus="yes"><source>%n failed</source><translation><numerusform>%n failed</numerusform><numerusform>%n failed</numerusform></translation></message>
<message id="directoryOrganizer.failedNames"><source>Not changed: %1</source><translation>Not changed: %1</translation></message>
<message id="directoryOrganizer.filesMoved" numerus="yes"><source>%n files moved</source><translation><numerusform>%n file moved</numerusform><numerusform>%n files moved</numerusform></translation></message>
<message id="directoryOrganizer.filesRenamed" numerus="yes"><source>%n files renamed</source><translation><numerusform>%n file renamed</numerusform><numerusform>%n files renamed</numerusform></translation></message>
<message id="directoryOrganizer.gone"><source>The file is no longer there</source><translation>The file is no longer there</translation></message>
<message id="directoryOrganizer.inUse" numerus="yes"><source>%n files were skipped because they were open, still downloading, or just changed.</source><translation><numerusform>%n file was skipped because it was open, still downloading, or just changed.</numerusform><numerusform>%n files were skipped because they were open, still downloading, or just changed.</numerusform></translation></message>
<message id="directoryOrganizer.leadsOut"><source>The new location is outside the folder</source><translation>The new location is outside the folder</translation></message>
<message id="directoryOrganizer.leftOut"><source>The model left out some files or tried to move them into a project.</source><translation>The model left out some files or tried to move them into a project.</translation></message>
<message id="directoryOrganizer.mainCause"><source>Main cause: %1</source><translation>Main cause: %1</translation></message>
<message id="directoryOrganizer.moveFiles"><source>Move Files</source><translation>Move Files</translation></message>
<message id="directoryOrganizer.moving"><source>Moving %1...</source><translation>Moving %1...</translation></message>
<message id="directoryOrganizer.noChangesMade"><source>No changes were made.</source><translation>No changes were made.</translation></message>
<message id="directoryOrganizer.noDuplicateNow"><source>One of the two files has changed or can't be read</source><translation>One of the two files has changed or can't be read</translation></message>
<message id="directoryOrganizer.noProvider"><source>No AI Provider</source><translation>No AI Provider</translation></message>
<message id="directoryOrganizer.noProviderMessage"><source>Please configure an AI provider in settings before organizing a directory.</source><translation>Please configure an AI provider in settings before organizing a directory.</translation></message>
<message id="directoryOrganizer.noneSelected"><source>No Changes Selected</source><translation>No Changes Selected</translation></message>
<message id="directoryOrganizer.nothingYet"><source>Nothing to Organize Yet</source><translation>Nothing to Organize Yet</translation></message>
<message id="directoryOrganizer.organize"><source>Organize</source><translation>Organize</translation></message>
<message id="directoryOrganizer.organized"><source>Directory Organized</source><translation>Directory Organized</translation></message>
<message id="directoryOrganizer.planningFailed"><source>Planning Failed</source><translation>Planning Failed</translation></message>
<message id="directoryOrganizer.proposedChanges"><source>Proposed Changes</source><translation>Proposed Changes</translation></message>
<message id="directoryOrganizer.proposedCount" numerus="yes"><source>%n proposed changes</source><translation><numerusform>%n proposed change</numerusform><numerusform>%n proposed changes</numerusform></translation></message>
<message id="directoryOrganizer.reason"><source>Reason</source><translation>Reason</translation></message>
<message id="directoryOrganizer.renameFiles"><source>Rename Files</source><translation>Rename Files</translation></message>
<message id="directoryOrganizer.renamingScreenshots"><source>Renaming screenshots...</source><translation>Renaming screenshots...</translation></message>
<message id="directoryOrganizer.scanFailed"><source>Scan Failed</source><translation>Scan Failed</translation></message>
<message id="directoryOrganizer.scanning"><source>Scanning files...</source><translation>Scanning files...</translation></message>
<message id="directoryOrganizer.scanningCount"><source>Scanning %1 files...</source><translation>Scanning %1 files...</translation></message>
<message id="directoryOrganizer.screenshotReason"><source>Descriptive name based on screenshot content</source><translation>Descriptive name based on screenshot content</translation></message>
<message id="directoryOrganizer.selectFolder"><source>Select a folder to organize</source><translation>Select a folder to organize</translation></message>
<message id="directoryOrganizer.trash"><source>Trash</source><translation>Trash</translation></message>
<message id="directoryOrganizer.trashDuplicates"><source>Trash Duplicates</source><translation>Trash Duplicates</translation></message>
<message id="directoryOrganizer.undecodable" numerus="yes"><source>%n files or folders were skipped because their names aren't UTF-8.</source><translation><numerusform>%n file or folder was skipped because its name isn't UTF-8.</numerusform><numerusform>%n files or folders were skipped because their names aren't UTF-8.</numerusform></translation></message>
<message id="directoryOrganizer.unplanned" numerus="yes"><source>%n files aren't in the plan: %1</source><translation><numerusform>%n file isn't in the plan: %1</numerusform><numerusform>%n files aren't in the plan: %1</numerusform></translation></message>
<message id="directoryOrganizer.unreadableReply"><source>The model didn't return a usable plan. Try again, or choose another model.</source><translation>The model didn't return a usable plan. Try again, or choose another model.</translation></message>
<message id="directoryOrganizer.windowTitle"><source>Organize Directory</source><translation>Organize Directory</translation></message>
</context>
</TS>
