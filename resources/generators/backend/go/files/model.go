package models

import "<%app.goModule%>/internal/store"

var <%entity.exportedName%> = store.New(store.Model{
	Name:  "<%entity.name%>",
	Table: "<%entity.table%>",
	Fields: store.Fields{
%% for field in entity.fields
%% if field.hasTable
		{Key: "<%field.key%>", Kind: store.List, Table: "<%field.table%>", Target: "<%field.targetTable%>"},
%% elif field.otherSide
		{Key: "<%field.key%>", Kind: store.List, Target: "<%field.targetTable%>", OtherSide: "<%field.otherSide.column%>", KeepsItems: <%field.otherSide.isRequired%>},
%% elif field.targetTable
		{Key: "<%field.key%>", Kind: store.<%field.type.kind%>, Column: "<%field.column%>", Required: <%field.isRequired%>, Target: "<%field.targetTable%>"},
%% else
		{Key: "<%field.key%>", Kind: store.<%field.type.kind%>, Column: "<%field.column%>", Required: <%field.isRequired%>},
%% end
%% end
	},
%% if entity.usedBy
	UsedBy: []store.Use{
%% for use in entity.usedBy
		{Name: "<%use.name%>", Table: "<%use.table%>", Column: "<%use.column%>", Owner: "<%use.owner%>"},
%% end
	},
%% end
})

