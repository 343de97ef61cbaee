<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="memory.category.contactName"><source>Contact Name</source><translation>Contact Name</translation></message>
<message id="memory.category.emailSignature"><source>Email Signature</source><translation>Email Signature</translation></message>
<message id="memory.category.greeting"><source>Greeting</source><translation>Greeting</translation></message>
<message id="memory.category.preference"><source>Preference</source><translation>Preference</translation></message>
<message id="memory.category.techStack"><source>Tech Stack</source><translation>Tech Stack</translation></message>
<message id="memory.category.terminology"><source>Terminology</source><translation>Terminology</translation></message>
<message id="memory.category.workflow"><source>Workflow</source><translation>Workflow</translation></message>
<message id="memory.category.writingStyle"><source>Writing Style</source><translation>Writing Style</translation></message>
<message id="memory.clearAll.confirm"><source>This will permanently delete all memory facts. This cannot be undone.</source><translation>This will permanently delete all memory facts. This cannot be undone.</translation></message>
<message id="memory.clearAll.delete"><source>Delete All</source><translation>Delete All</translation></message>
<message id="memory.column.active"><source>Active</source><translation>Active</translation></message>
<message id="memory.column.category"><source>Category</source><translation>Category</translation></message>
<message id="memory.column.confidence"><source>Confidence</source><translation>Confidence</translation></message>
<message id="memory.column.content"><source>Memory</source><translation>Memory</translation></message>
<message id="memory.count" numerus="yes"><source>%n facts</source><translation><numerusform>%n fact</numerusform><numerusform>%n facts</numerusform></translation></message>
<message id="memory.delete"><source>Delete</source><translation>Delete</translation></message>
<message id="memory.empty"><source>Quorin hasn't learned anything about you yet.</source><translation>Quorin hasn't learned anything about you yet.</translation></message>
<message id="memory.identity"><source>Identity</source><translation>Identity</translation></message>
<message id="memory.next"><source>Next ▶</source><translation>Next ▶</translation></message>
<message id="memory.noMatch"><source>No matching facts</source><translation>No matching facts</translation></message>
<message id="memory.page"><source>Page %1/%2</source><translation>Page %1/%2</translation></message>
<message id="memory.pageSize"><source>Facts per page</source><translation>Facts per page</translation></message>
<message id="memory.perPage"><source>%1 per page</source><translation>%1 per page</translation></message>
<message id="memory.previous"><source>◀ Prev</source><translation>◀ Prev</translation></message>
<message id="memory.search.placeholder"><source>Search memories...</source><translation>Search memories...</translation></message>
<message id="memory.totals" numerus="yes"><source>%n facts (%1 active, ~%2 tokens)</source><translation><numerusform>%n fact (%1 active, ~%2 tokens)</numerusform><numerusform>%n facts (%1 active, ~%2 tokens)</numerusform></translation></message>
<message id="memory.unread"><source>Quorin can't read these facts right now.</source><translation>Quorin can't read these facts right now.</translation></message>
<message id="settings.identity.casual"><source>Casual name</source><translation>Casual name</translation></message>
<message id="settings.identity.casualPlaceholder"><source>e.g. Alex</source><translation>e.g. Alex</translation></message>
<message id="settings.identity.formal"><source>Formal name</source><translation>Formal name</translation></message>
<message id="settings.identity.formalPlaceholder"><source>e.g. Alexandra Miller</source><translation>e.g. Alexandra Miller</translation></message>
<message id="userMemory.clearAll"><source>Clear All</source><translation>Clear All</translation></message>
<message id="userMemory.windowTitle"><source>User Memory</source><translation>User Memory</translation></message>
</context>
</TS>
