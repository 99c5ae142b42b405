import { useState } from 'react';

/** State of a sheet that starts anew whenever the sheet opens. */
export function useOpeningState<State>(visible: boolean, start: () => State) {
  const [state, setState] = useState(start);
  const [wasVisible, setWasVisible] = useState(visible);
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) setState(start);
  }
  return [state, setState] as const;
}
