// The fields of <%entity%>, and the check of a request body against them.
const { validate } = require('<%src%>/utils/validation');

// __TODO_FIELDS__

const fields = Object.keys(<%entity%>Fields).filter((name) => name !== 'id' && name !== 'created_at');

// __TODO_VALIDATION__

module.exports = { fields, <%entity%>Fields, validate<%entity%> };
