<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="clipboardHistory.aiSearch"><source>AI Search</source><translation>AI Search</translation></message>
<message id="clipboardHistory.closeHint"><source>ESC Close</source><translation>ESC Close</translation></message>
<message id="clipboardHistory.daysAgo"><source>%1 days ago</source><translation>%1 days ago</translation></message>
<message id="clipboardHistory.delete"><source>Delete</source><translation>Delete</translation></message>
<message id="clipboardHistory.hints"><source>%1  ·  ↑↓ · ↩ Paste · ESC Close</source><translation>%1  ·  ↑↓ · ↩ Paste · ESC Close</translation></message>
<message id="clipboardHistory.hoursAgo"><source>%1h ago</source><translation>%1h ago</translation></message>
<message id="clipboardHistory.itemsCount" numerus="yes"><source>%Ln items</source><translation><numerusform>%Ln item</numerusform><numerusform>%Ln items</numerusform></translation></message>
<message id="clipboardHistory.justNow"><source>just now</source><translation>just now</translation></message>
<message id="clipboardHistory.minutesAgo"><source>%1 min ago</source><translation>%1 min ago</translation></message>
<message id="clipboardHistory.nextPage"><source>Next Page</source><translation>Next Page</translation></message>
<message id="clipboardHistory.noItems"><source>Text that you copy shows up here.</source><translation>Text that you copy shows up here.</translation></message>
<message id="clipboardHistory.noResults"><source>No matching entries</source><translation>No matching entries</translation></message>
<message id="clipboardHistory.page"><source>Page %1/%2</source><translation>Page %1/%2</translation></message>
<message id="clipboardHistory.pageSize"><source>Entries per page</source><translation>Entries per page</translation></message>
<message id="clipboardHistory.perPage"><source>%1 per page</source><translation>%1 per page</translation></message>
<message id="clipboardHistory.pin"><source>Pin or Unpin (Ctrl + P)</source><translation>Pin or Unpin (Ctrl + P)</translation></message>
<message id="clipboardHistory.prevPage"><source>Previous Page</source><translation>Previous Page</translation></message>
<message id="clipboardHistory.previewCut"><source>[This preview is cut off. The whole text will be pasted.]</source><translation>[This preview is cut off. The whole text will be pasted.]</translation></message>
<message id="clipboardHistory.searchPlaceholder"><source>Search what you copied</source><translation>Search what you copied</translation></message>
<message id="clipboardHistory.sectionTitle"><source>Clipboard History</source><translation>Clipboard History</translation></message>
<message id="clipboardHistory.yesterday"><source>yesterday</source><translation>yesterday</translation></message>
<message id="clipboardSettings.clear"><source>Clear</source><translation>Clear</translation></message>
<message id="clipboardSettings.clearHistoryMessage"><source>This deletes all entries that aren't pinned. You can't undo it.</source><translation>This deletes all entries that aren't pinned. You can't undo it.</translation></message>
<message id="clipboardSettings.clearHistoryTitle"><source>Clear the Clipboard History?</source><translation>Clear the Clipboard History?</translation></message>
<message id="clipboardSettings.filterAll"><source>All</source><translation>All</translation></message>
<message id="clipboardSettings.filterCode"><source>Code</source><translation>Code</translation></message>
<message id="clipboardSettings.filterText"><source>Text</source><translation>Text</translation></message>
<message id="clipboardSettings.filterURLs"><source>URLs</source><translation>URLs</translation></message>
<message id="clipboardSettings.notErasedMessage"><source>They're still stored. Make sure your keyring is unlocked and the disk isn't full, then click Clear in the clipboard history.</source><translation>They're still stored. Make sure your keyring is unlocked and the disk isn't full, then click Clear in the clipboard history.</translation></message>
<message id="clipboardSettings.notErasedTitle"><source>Some Entries Couldn't Be Erased</source><translation>Some Entries Couldn't Be Erased</translation></message>
</context>
</TS>
