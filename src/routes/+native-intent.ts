import { pathOfSystemLink } from '@/core/session/appPath';

/** The router hands over each link that starts the app or comes while it runs. It ends the app if this throws. */
export const redirectSystemPath = ({ path }: { path: string }): string => pathOfSystemLink(path);
