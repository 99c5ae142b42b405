/** Whether a form differs from the one that it began with. Both have their fields in the same order. */
export const isFormChanged = <Form extends object>(form: Form, initial: Form): boolean =>
  JSON.stringify(form) !== JSON.stringify(initial);
