const { validate } = require('../utils/validation');

const <%entity.name%>Fields = {
%% for field in entity.fields
%% if field.hasTable
  <%field.name%>: { type: 'list', target: '<%field.targetTable%>', table: '<%field.table%>' },
%% elif field.otherSide
  // Not stored. Contains all records that refer to this one. If keepsItems is true, their reference is required, so
  // updates can't remove items from the list.
  <%field.name%>: { type: 'list', target: '<%field.targetTable%>', otherSide: '<%field.otherSide.column%>', keepsItems: <%field.otherSide.isRequired%> },
%% elif field.targetTable
  <%field.name%>: { type: '<%field.type.js%>', required: <%field.isRequired%>, target: '<%field.targetTable%>', column: '<%field.column%>' },
%% elif field.hasOddColumn
  <%field.name%>: { type: '<%field.type.js%>', required: <%field.isRequired%>, column: '<%field.column%>' },
%% else
  <%field.name%>: { type: '<%field.type.js%>', required: <%field.isRequired%> },
%% end
%% end
};

const fields = Object.keys(<%entity.name%>Fields);

/** Returns the values to store. Throws an error if the request body is invalid. */
function validate<%entity.name%>(data, isUpdate = false) {
  return validate(<%entity.name%>Fields, data, isUpdate);
}

const storage = {
  name: '<%entity.name%>',
  table: '<%entity.table%>',
  fields: <%entity.name%>Fields,
%% if entity.usedBy
  usedBy: [
%% for use in entity.usedBy
    { name: '<%use.name%>', table: '<%use.table%>', column: '<%use.column%>', owner: '<%use.owner%>' },
%% end
  ],
%% else
  usedBy: [],
%% end
};

module.exports = { fields, <%entity.name%>Fields, validate<%entity.name%>, storage };

