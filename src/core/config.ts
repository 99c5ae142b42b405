import { buildSettings } from '@/platform/buildSettings';
import { normalizeMobile } from './text/digits';

/** The local service, for builds that are given no `apiRoot`. */
const DEVELOPMENT_API_ROOT = 'http://localhost:4000/erp';
const DEFAULT_NON_PRODUCTION_HOSTS = 'localhost,127.0.0.1,10.0.2.2';
/** Demonstrations are recorded with this number, so its codes never show. */
const DEVELOPMENT_MOBILE = '09357284663';

const SERVICE_AREAS = [
  'root',
  // Sign-in, passwords and tokens.
  'sec',
  'user',
  'shop',
  'public',
  // Sales and orders.
  'sal',
  // Warehouses and stock.
  'inv',
  // Accounting.
  'fin',
  // The user's business: its setup, settings, customers and suppliers.
  'buz',
  // Product data and pictures.
  'prd',
  // Lists of fixed values, and the history of changes.
  'cor',
  'chat',
  'support',
  'hr',
] as const;

export type ServiceArea = (typeof SERVICE_AREAS)[number];
export type ServiceUrls = Record<ServiceArea | 'image' | 'site', string>;

export type AppConfig = {
  appEnv: string;
  brand: string;
  installChannel: string;
  apiRoot: string;
  panelRoot: string;
  version: string;
  buildId: string;
  pushProvider: 'fcm' | 'none';
  /** The telephone numbers of the support desk, separated by commas. */
  supportPhones: string;
  /** Further addresses of the service, for reports and pictures. They get the user's token too. */
  furtherOrigins: readonly string[];
  services: ServiceUrls;
};

const withoutTrailingSlashes = (url: string) => url.replace(/\/+$/, '');

export function siteRootOf(apiRoot: string): string {
  const root = withoutTrailingSlashes(apiRoot);
  return root.endsWith('/erp') ? `${root.slice(0, -'/erp'.length)}/site` : `${root}/site`;
}

export function buildServiceUrls(apiRoot: string): ServiceUrls {
  const root = withoutTrailingSlashes(apiRoot);
  const areas = SERVICE_AREAS.map((area) => [
    area,
    area === 'root' ? `${root}/api/` : `${root}/api/${area}/`,
  ]);
  return {
    ...(Object.fromEntries(areas) as Record<ServiceArea, string>),
    image: `${root}/image/`,
    site: `${siteRootOf(root)}/api/`,
  };
}

export function buildAppConfig({ extra, version }: typeof buildSettings): AppConfig {
  const apiRoot = extra.apiRoot || DEVELOPMENT_API_ROOT;
  return {
    appEnv: extra.appEnv ?? 'dev',
    brand: extra.brand ?? 'tejorix',
    installChannel: extra.installChannel ?? 'direct',
    apiRoot,
    panelRoot: extra.panelRoot ?? '',
    version: version ?? '0.0.0',
    buildId: extra.buildId ?? '',
    pushProvider: extra.pushProvider === 'fcm' ? 'fcm' : 'none',
    supportPhones: extra.supportPhones ?? '',
    furtherOrigins: (extra.furtherOrigins ?? '').split(/[\s,]+/).filter(Boolean),
    services: buildServiceUrls(apiRoot),
  };
}

export const appConfig = buildAppConfig(buildSettings);

export const defaultHeaders: Readonly<Record<string, string>> = {
  'X-Tejor-Channel': 'mobile',
  'X-Tejor-Client': `mobile-${appConfig.appEnv}`,
  'X-Tejor-App-Version': appConfig.version,
  'X-Tejor-Platform': 'android',
  'Accept-Language': 'fa',
};

function parseUrl(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}

const nonProductionHosts = new Set(
  (buildSettings.extra.nonProductionHosts ?? DEFAULT_NON_PRODUCTION_HOSTS).toLowerCase().split(/[\s,]+/),
);

export function showsDevOtp(url: string): boolean {
  const host = parseUrl(url)?.hostname.toLowerCase();
  return host !== undefined && nonProductionHosts.has(host);
}

export function hidesDevOtp(mobile: string): boolean {
  return normalizeMobile(mobile) === DEVELOPMENT_MOBILE;
}

/**
 * A scheme and host made only of characters that all loaders of the phone read alike. With others they disagree: one
 * loader sends "https://own.example\@other.example/" to other.example, another to own.example.
 */
const PLAIN_ORIGIN = /^https?:\/\/[\w.:[\]-]+(?=\/|$)/i;

const originOf = (url: string) => {
  const parsed = parseUrl(PLAIN_ORIGIN.exec(url)?.[0] ?? '');
  return parsed && `${parsed.protocol}//${parsed.host}`;
};

/** Whether an address belongs to the service, by scheme, host and port: only there may a token go. */
export function isServiceUrl(url: string, { apiRoot, furtherOrigins }: AppConfig = appConfig): boolean {
  const origin = originOf(url);
  return !!origin && [apiRoot, ...furtherOrigins].some((own) => originOf(own) === origin);
}
