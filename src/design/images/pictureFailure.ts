import { onlineManager } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import type { ImageSource } from '@/platform/images';

/**
 * Whether a picture has failed, and what notes that. It is asked for again with the next token, and when the network has
 * returned.
 */
export function usePictureFailure(source: ImageSource | null | undefined): [boolean, () => void] {
  const [failed, setFailed] = useState<string>();
  // The headers are part of it: they hold the token.
  const request = source?.uri && JSON.stringify([source.uri, source.headers]);
  useEffect(() => {
    if (!failed) return;
    return onlineManager.subscribe((isOnline) => {
      if (isOnline) setFailed(undefined);
    });
  }, [failed]);
  return [!!request && request === failed, () => setFailed(request)];
}
