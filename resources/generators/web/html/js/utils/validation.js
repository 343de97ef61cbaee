// Validators return null for a valid value, and an error message otherwise.
const isEmpty = (value) => value === null || value === undefined || value === '';
const rule = (holds, message) => (value) => (isEmpty(value) || holds(value) ? null : message);

export const required = (value) => (isEmpty(value) || (Array.isArray(value) && !value.length) ? 'This field is required' : null);
export const pattern = (expression, message = 'Invalid format') => rule((value) => expression.test(value), message);
export const email = pattern(/^[^\s@]+@[^\s@]+\.[^\s@]+$/, 'Invalid email address');
export const minLength = (min) => rule((value) => value.length >= min, `Must be at least ${min} characters`);
export const maxLength = (max) => rule((value) => value.length <= max, `Must be no more than ${max} characters`);
export const number = rule((value) => !isNaN(Number(value)), 'Must be a number');
export const min = (limit) => rule((value) => Number(value) >= limit, `Must be at least ${limit}`);
export const max = (limit) => rule((value) => Number(value) <= limit, `Must be no more than ${limit}`);

/** Takes `{ field: [validators] }`, and returns the first error message of each field, or null. */
export function validate(data, rules) {
  const errors = {};
  for (const field of Object.keys(rules)) errors[field] = rules[field].reduce((error, check) => error || check(data[field]), null);
  return errors;
}
