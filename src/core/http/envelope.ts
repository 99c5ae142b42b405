export type ApiErrorKind =
  | 'onboarding'
  | 'network'
  | 'timeout'
  | 'canceled'
  | 'unauthorized'
  | 'forbidden'
  | 'notFound'
  | 'validation'
  /** The service refused, for a reason that no other kind covers. */
  | 'business'
  | 'unavailable'
  | 'server';

export const ONBOARDING_REQUIRED_FALLBACK = 'ابتدا راه‌اندازی اولیه سیستم را کامل کنید.';

export const FALLBACK_MESSAGES: Readonly<Record<ApiErrorKind, string>> = {
  onboarding: ONBOARDING_REQUIRED_FALLBACK,
  network: 'امکان برقراری ارتباط با سرور نیست. اتصال اینترنت را بررسی کنید.',
  timeout: 'پاسخ سرور طول کشید. دوباره تلاش کنید.',
  canceled: 'درخواست لغو شد.',
  unauthorized: 'نشست شما به پایان رسیده است. دوباره وارد شوید.',
  forbidden: 'دسترسی لازم برای این عملیات را ندارید.',
  notFound: 'مورد درخواستی پیدا نشد.',
  validation: 'اطلاعات ارسال‌شده معتبر نیست.',
  business: 'مشکلی پیش آمد!',
  unavailable: 'سرویس موقتاً در دسترس نیست. کمی بعد دوباره تلاش کنید.',
  server: 'مشکلی پیش آمد!',
};

/** Leaves the column descriptors out of a list reply. */
export const LEAN_LIST_PARAMS = { includeMeta: false } as const;
/** Page size that fetches every row of a list at once. */
export const ALL_ROWS_LIMIT = 100_000;

export type ServerMessage = {
  code: unknown;
  description: string | undefined;
  color: unknown;
  type: unknown;
  timeout: unknown;
};

type ApiErrorDetails = { status?: number; serverMessage?: ServerMessage; traceId?: string };

const RETRYABLE: ReadonlySet<ApiErrorKind> = new Set(['network', 'timeout', 'unavailable']);

export class ApiError extends Error {
  readonly kind: ApiErrorKind;
  readonly status: number | undefined;
  readonly serverMessage: ServerMessage | undefined;
  readonly traceId: string | undefined;

  constructor(kind: ApiErrorKind, message: string, { status, serverMessage, traceId }: ApiErrorDetails = {}) {
    super(message);
    this.name = 'ApiError';
    this.kind = kind;
    this.status = status;
    this.serverMessage = serverMessage;
    this.traceId = traceId;
  }

  get isRetryable(): boolean {
    return RETRYABLE.has(this.kind);
  }
}

/** The text of an `ApiError`: the service's own, or the general one of its kind. `fallback` is for all other errors. */
export const failureText = (error: unknown, fallback: string): string =>
  error instanceof ApiError ? error.message : fallback;

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

const textOrNothing = (value: unknown) => (typeof value === 'string' ? value : undefined);

function keyIgnoringCase(record: Record<string, unknown>, name: string): string | undefined {
  return Object.keys(record).find((key) => key.toLowerCase() === name.toLowerCase());
}

/** The service writes its keys with small or capital letters. Where both stand in a body, the exact spelling wins. */
function lookUp(body: unknown, name: string): unknown {
  if (!isObject(body)) return undefined;
  if (Object.hasOwn(body, name)) return body[name];
  const key = keyIgnoringCase(body, name);
  return key === undefined ? undefined : body[key];
}

export function kindFromStatus(status: number): ApiErrorKind {
  if (status === 401) return 'unauthorized';
  if (status === 403) return 'forbidden';
  if (status === 404) return 'notFound';
  if (status === 400 || status === 422) return 'validation';
  if (status === 503) return 'unavailable';
  return status >= 500 ? 'server' : 'business';
}

export function isEnvelope(body: unknown): boolean {
  return isObject(body) && !Array.isArray(body) && keyIgnoringCase(body, 'success') !== undefined;
}

export function readMessage(body: unknown): ServerMessage | undefined {
  const message = lookUp(body, 'message');
  if (!isObject(message)) return undefined;
  return {
    code: lookUp(message, 'code'),
    description: textOrNothing(lookUp(message, 'description')),
    color: lookUp(message, 'color'),
    type: lookUp(message, 'type'),
    timeout: lookUp(message, 'timeout'),
  };
}

export function hasServerMessage(body: unknown): boolean {
  return !!readMessage(body)?.description;
}

function failureOf(kind: ApiErrorKind, status: number, body: unknown): ApiError {
  const serverMessage = readMessage(body);
  return new ApiError(kind, serverMessage?.description || FALLBACK_MESSAGES[kind], {
    status,
    serverMessage,
    traceId: textOrNothing(lookUp(lookUp(body, 'data'), 'traceId')),
  });
}

export function errorFromResponse(status: number, body: unknown): ApiError {
  return failureOf(kindFromStatus(status), status, body);
}

/** The data of a reply; a body that is no envelope is the data itself. */
export function unwrap(body: unknown, status = 200): unknown {
  if (!isEnvelope(body)) return body;
  if (lookUp(body, 'success') !== true) {
    throw failureOf(status >= 400 ? kindFromStatus(status) : 'business', status, body);
  }
  return lookUp(body, 'data');
}

const ONBOARDING_TITLE = 'OnboardingRequiredException';

/** The text of the reply by which the service demands that the business finish its setup first. */
export function onboardingRequiredMessageOf(status: number, body: unknown): string | undefined {
  if (status !== 428) return undefined;
  const firstOf = (record: unknown, name: string) => {
    const key = isObject(record) ? keyIgnoringCase(record, name) : undefined;
    return key === undefined ? undefined : (record as Record<string, unknown>)[key];
  };
  const data = firstOf(body, 'data') ?? body;
  if (firstOf(data, 'title') !== ONBOARDING_TITLE) return undefined;
  const detail = firstOf(data, 'detail');
  return typeof detail === 'string' && detail.trim() ? detail : ONBOARDING_REQUIRED_FALLBACK;
}
