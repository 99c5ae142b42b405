import { appConfig, isServiceUrl } from '../config';
import { useObservable } from '../observable';
import { sessionStore } from '../session/session';
import { isDevPreviewToken } from './devFixtures';

export type ServerImageSource = { uri: string; headers?: { Authorization: string } };

export function serverImageUrl(path: string): string {
  if (/^https?:\/\//.test(path)) return path;
  return appConfig.services.image + path.replace(/^\/+/, '');
}

/** The source of a picture that only signed-in users may see; the token goes only to the service's own addresses. */
export function useServerImage(path: string | null | undefined): ServerImageSource | undefined {
  const accessToken = useObservable(sessionStore).tokens?.accessToken;
  if (!path || !accessToken || isDevPreviewToken(accessToken)) return undefined;
  const uri = serverImageUrl(path);
  return isServiceUrl(uri) ? { uri, headers: { Authorization: `Bearer ${accessToken}` } } : { uri };
}
