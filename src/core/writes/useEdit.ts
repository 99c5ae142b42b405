import { useState } from 'react';
import { type Edit, editSince } from './kinds';

/**
 * For a form over a record: `seen` as it stood when the form was opened, `values` as the fields stand now. A field that
 * was changed once stays changed, also when its first value is typed back: somebody else may have changed it meanwhile.
 */
export function useEdit<Values extends object>(seen: Values, values: Values): Edit<Values> {
  const [first] = useState(seen);
  const [touched, setTouched] = useState<Partial<Values>>({});
  const edit = editSince(first, values, touched);
  if (Object.keys(edit.typed).some((name) => !(name in touched))) setTouched(edit.typed);
  return edit;
}
