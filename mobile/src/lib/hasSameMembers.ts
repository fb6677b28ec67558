/** Whether two objects have the same members, each with the same value. */
export const hasSameMembers = (a: object = {}, b: object = {}) =>
  Object.keys(a).length === Object.keys(b).length &&
  Object.entries(a).every(([name, value]) => Object.is(value, b[name as keyof typeof b]));
