// The fields of <%entity%>, and the function that validates request bodies.
const { validate } = require('<%src%>/utils/validation');

// __TODO_FIELDS__

const fields = Object.keys(<%entity%>Fields).filter((name) => name !== 'id' && name !== 'created_at');

// __TODO_VALIDATION__

module.exports = { fields, <%entity%>Fields, validate<%entity%> };
