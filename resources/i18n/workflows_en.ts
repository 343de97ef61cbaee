<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="policyManager.action"><source>Action</source><translation>Action</translation></message>
<message id="policyManager.actions"><source>Actions</source><translation>Actions</translation></message>
<message id="policyManager.active"><source>Active</source><translation>Active</translation></message>
<message id="policyManager.activeOf"><source>Active: %1</source><translation>Active: %1</translation></message>
<message id="policyManager.addNewPolicy"><source>Add a new policy</source><translation>Add a new policy</translation></message>
<message id="policyManager.allPolicies"><source>Policy: All</source><translation>Policy: All</translation></message>
<message id="policyManager.allProviders"><source>Provider: All</source><translation>Provider: All</translation></message>
<message id="policyManager.anyScope"><source>Any</source><translation>Any</translation></message>
<message id="policyManager.approval"><source>Approval</source><translation>Approval</translation></message>
<message id="policyManager.auditLog"><source>Audit Log</source><translation>Audit Log</translation></message>
<message id="policyManager.contactCount"><source>%1 contacts</source><translation>%1 contacts</translation></message>
<message id="policyManager.contacts"><source>Contacts</source><translation>Contacts</translation></message>
<message id="policyManager.contactsPlaceholder"><source>Anyone, or: anna@example.com, Ben</source><translation>Anyone, or: anna@example.com, Ben</translation></message>
<message id="policyManager.contentBlockers"><source>Content blockers</source><translation>Content blockers</translation></message>
<message id="policyManager.contentBlockersPlaceholder"><source>Words or regular expressions, one a line. This policy allows no request that holds one.</source><translation>Words or regular expressions, one a line. This policy allows no request that holds one.</translation></message>
<message id="policyManager.decision"><source>Decision</source><translation>Decision</translation></message>
<message id="policyManager.domains"><source>Domains</source><translation>Domains</translation></message>
<message id="policyManager.domainsPlaceholder"><source>Any, or: example.com (for MCP: server names)</source><translation>Any, or: example.com (for MCP: server names)</translation></message>
<message id="policyManager.editPolicy"><source>Edit Policy</source><translation>Edit Policy</translation></message>
<message id="policyManager.endHour"><source>End hour</source><translation>End hour</translation></message>
<message id="policyManager.enterpriseLocked"><source>Enterprise locked</source><translation>Enterprise locked</translation></message>
<message id="policyManager.entryCount" numerus="yes"><source>%Ln entries</source><translation><numerusform>%Ln entry</numerusform><numerusform>%Ln entries</numerusform></translation></message>
<message id="policyManager.legend"><source>What no active policy covers is refused. Double-click a policy to change it.</source><translation>What no active policy covers is refused. Double-click a policy to change it.</translation></message>
<message id="policyManager.legend.auto"><source>Auto: just does it</source><translation>Auto: just does it</translation></message>
<message id="policyManager.legend.block"><source>Block: never does it</source><translation>Block: never does it</translation></message>
<message id="policyManager.legend.confirm"><source>Confirm: asks you first</source><translation>Confirm: asks you first</translation></message>
<message id="policyManager.lockedPolicy"><source>Your organisation has set this policy. It can't be changed here.</source><translation>Your organisation has set this policy. It can't be changed here.</translation></message>
<message id="policyManager.matching"><source>%L1 matching</source><translation>%L1 matching</translation></message>
<message id="policyManager.mcpTools"><source>MCP Tools</source><translation>MCP Tools</translation></message>
<message id="policyManager.mcpToolsPlaceholder"><source>Tool names (comma-separated, e.g. get_issues, create_pr)</source><translation>Tool names (comma-separated, e.g. get_issues, create_pr)</translation></message>
<message id="policyManager.name"><source>Name</source><translation>Name</translation></message>
<message id="policyManager.newPolicy"><source>New Policy</source><translation>New Policy</translation></message>
<message id="policyManager.nextPage"><source>Next</source><translation>Next</translation></message>
<message id="policyManager.noEntries"><source>Whatever Quorin does for you, or refuses to do, is listed here.</source><translation>Whatever Quorin does for you, or refuses to do, is listed here.</translation></message>
<message id="policyManager.noMatchingEntries"><source>No entry matches.</source><translation>No entry matches.</translation></message>
<message id="policyManager.noMatchingPolicies"><source>No policy matches your search.</source><translation>No policy matches your search.</translation></message>
<message id="policyManager.noPolicies"><source>No policies yet, so Quorin does nothing for you.&#10;Begin with one of the templates, or add your own with +.</source><translation>No policies yet, so Quorin does nothing for you.&#10;Begin with one of the templates, or add your own with +.</translation></message>
<message id="policyManager.pageOf"><source>Page %L1 of %L2</source><translation>Page %L1 of %L2</translation></message>
<message id="policyManager.pageSize"><source>Page size</source><translation>Page size</translation></message>
<message id="policyManager.perPage"><source>%1 per page</source><translation>%1 per page</translation></message>
<message id="policyManager.policies"><source>Policies</source><translation>Policies</translation></message>
<message id="policyManager.policy"><source>Policy</source><translation>Policy</translation></message>
<message id="policyManager.policyName"><source>Policy name</source><translation>Policy name</translation></message>
<message id="policyManager.prevPage"><source>Previous</source><translation>Previous</translation></message>
<message id="policyManager.priority"><source>Priority</source><translation>Priority</translation></message>
<message id="policyManager.priorityHint"><source>Where several policies apply, the lowest number decides.</source><translation>Where several policies apply, the lowest number decides.</translation></message>
<message id="policyManager.provider"><source>Provider</source><translation>Provider</translation></message>
<message id="policyManager.save"><source>Save</source><translation>Save</translation></message>
<message id="policyManager.scope"><source>Scope</source><translation>Scope</translation></message>
<message id="policyManager.searchEntries"><source>Search entries</source><translation>Search entries</translation></message>
<message id="policyManager.searchPolicies"><source>Search policies</source><translation>Search policies</translation></message>
<message id="policyManager.startHour"><source>Start hour</source><translation>Start hour</translation></message>
<message id="policyManager.target"><source>Target</source><translation>Target</translation></message>
<message id="policyManager.template.blockEverything"><source>Block Everything</source><translation>Block Everything</translation></message>
<message id="policyManager.template.conservative"><source>Conservative</source><translation>Conservative</translation></message>
<message id="policyManager.template.personalMessages"><source>Personal Messages</source><translation>Personal Messages</translation></message>
<message id="policyManager.template.readOnly"><source>Read Only</source><translation>Read Only</translation></message>
<message id="policyManager.template.workEmail"><source>Work Email</source><translation>Work Email</translation></message>
<message id="policyManager.templates"><source>Templates</source><translation>Templates</translation></message>
<message id="policyManager.time"><source>Time</source><translation>Time</translation></message>
<message id="policyManager.to"><source>to</source><translation>to</translation></message>
<message id="policyManager.weekdaysOnly"><source>Weekdays only</source><translation>Weekdays only</translation></message>
<message id="policyManager.windowTitle"><source>Policy Manager</source><translation>Policy Manager</translation></message>
<message id="settings.automation.managePolicies"><source>Manage Policies</source><translation>Manage Policies</translation></message>
</context>
</TS>
