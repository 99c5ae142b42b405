import { useState } from 'react';
import type { Edit } from './kinds';
import { isSame } from './same';

/**
 * For a form over a record: `seen` as it stood when the form was opened, `values` as the fields stand now. A field that
 * was changed once stays changed, also when its first value is typed back: somebody else may have changed it meanwhile.
 */
export function useEdit<Values extends object>(seen: Values, values: Values): Edit<Values> {
  const [first] = useState(seen);
  const [touched, setTouched] = useState<readonly (keyof Values)[]>([]);
  const names = (Object.keys(values) as (keyof Values)[]).filter(
    (name) => touched.includes(name) || !isSame(values[name], first[name]),
  );
  if (names.length > touched.length) setTouched(names);
  const typed: Partial<Values> = {};
  for (const name of names) typed[name] = values[name];
  return { seen: first, typed };
}
