export const TEXTS = {
  unavailable: 'دستیار برای این حساب فعال نیست.',
  expired: 'نشست شما منقضی شده است؛ دوباره وارد شوید.',
  rateLimit: 'پیام‌های زیادی فرستاده‌اید؛ چند لحظه صبر کنید.',
  noReply: 'پاسخ دستیار دریافت نشد.',
  busy: 'دستیار در دسترس نیست؛ کمی بعد دوباره امتحان کنید.',
  feedback: 'ثبت بازخورد انجام نشد.',
  workbook: 'ساخت فایل اکسل انجام نشد.',
  actionGone: 'این پیشنهاد در دسترس نیست.',
  mayNotPrepare: 'دسترسی ثبت رسید دریافت ندارید.',
  cannotPrepare: 'ثبت رسید دریافت روی سرور هنوز فعال نیست.',
  receiptUnread: 'عکس رسید خوانده نشد؛ دوباره تلاش کنید.',
  noBarcode: 'بارکد یا QR پیدا نشد.',
} as const;

/** The service does not offer the assistant to this account. */
export class AssistantUnavailableError extends Error {
  constructor() {
    super(TEXTS.unavailable);
  }
}

export class AssistantAuthError extends Error {
  constructor() {
    super(TEXTS.expired);
  }
}

export class AssistantRateLimitError extends Error {
  constructor(
    message: string,
    readonly retryAfterSeconds: number,
  ) {
    super(message);
  }
}

export class AssistantRequestError extends Error {
  constructor(
    message: string,
    /** 0 when no request has failed. */
    readonly status: number,
  ) {
    super(message);
  }
}

/** What the screen says of a failure, and after it the reason where one is known. */
export const withReason = (text: string, error: unknown): string =>
  error instanceof Error && error.message && error.message !== TEXTS.noReply
    ? `${text}\n${error.message}`
    : text;

/** The service broke its answer off. */
export class AssistantReplyError extends Error {
  constructor(
    message: string,
    readonly reason?: string,
  ) {
    super(message);
  }
}

export class ReceiptUploadError extends Error {
  constructor(
    message: string,
    readonly status: number,
    /** "low_quality" and "crop_required" ask for something. */
    readonly code?: string,
  ) {
    super(message);
  }
}

export class BarcodeRequestError extends Error {
  constructor(
    message: string,
    readonly status: number,
  ) {
    super(message);
  }
}
