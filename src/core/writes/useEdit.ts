import { useState } from 'react';
import { type Edit, editSince } from './kinds';

/**
 * Gives `change` what the user has typed into a form. `seen`: the record as it was when the form was opened. `values`:
 * what the fields hold now. A field that was changed once counts as typed from then on, even if its user types the
 * first value again: a colleague may have changed it meanwhile.
 */
export function useEdit<Values extends object>(seen: Values, values: Values): Edit<Values> {
  const [first] = useState(seen);
  const [touched, setTouched] = useState<Partial<Values>>({});
  const edit = editSince(first, values, touched);
  if (Object.keys(edit.typed).some((name) => !(name in touched))) setTouched(edit.typed);
  return edit;
}
