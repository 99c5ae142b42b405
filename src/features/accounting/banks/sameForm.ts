/** Whether two forms say the same. Blanks around a text are the service's to keep or to drop. */
export const isSameForm = <Form extends object>(one: Form, other: Form): boolean =>
  (Object.keys(one) as (keyof Form)[]).every((name) => plain(one[name]) === plain(other[name]));

const plain = (value: unknown) => (typeof value === 'string' ? value.trim() : value);
