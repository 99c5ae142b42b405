/*
 * Checks how the body and status of a reply become plain data, an `ApiError` or the text that asks
 * for the setup to be finished. The bodies mix small and capital keys, odd types and empty texts,
 * because the readers have to cope with all of these.
 */
import { errorFromResponse, hasServerMessage, onboardingRequiredMessageOf, unwrap } from './envelope';

const FALLBACK = 'ابتدا راه‌اندازی اولیه سیستم را کامل کنید.';

it('unwraps envelopes in either spelling and passes everything else through', () => {
  const binary = new ArrayBuffer(2);
  expect(unwrap({ Success: true, Data: 5 })).toBe(5);
  expect(unwrap({ success: true, Success: false, data: 1 })).toBe(1);
  expect(unwrap(binary)).toBe(binary);
  expect(unwrap([1])).toEqual([1]);
  expect(unwrap({ list: [] })).toEqual({ list: [] });
});

// Only a real `true` counts as success, so the text 'true' fails. Under status 200 the kind is
// `business`; from 400 up the status decides, and an empty description gives way to the general
// text of the kind.
it.each([
  [{ success: 'true' }, 200, 'business', 'مشکلی پیش آمد!'],
  [{ success: false, message: { description: 'موجودی کافی نیست' } }, 200, 'business', 'موجودی کافی نیست'],
  [{ success: false, message: { description: '' } }, 422, 'validation', 'اطلاعات ارسال‌شده معتبر نیست.'],
])('fails for the reply %j', (body, status, kind, message) => {
  expect(() => unwrap(body, status)).toThrow(expect.objectContaining({ kind, message, status }));
});

it('keeps what the server said about a failure', () => {
  // A description that is no text is dropped, while the code is kept as it came.
  const error = errorFromResponse(503, { data: { TraceId: 't-1' }, message: { code: 7, description: 5 } });
  expect(error).toMatchObject({ kind: 'unavailable', traceId: 't-1', isRetryable: true });
  expect(error.serverMessage).toMatchObject({ code: 7, description: undefined });
  expect(hasServerMessage({ message: { description: 5 } })).toBe(false);
});

// Key names match in either case, but the title itself must match exactly. Where the body has a
// `data` record, only that is searched, so an empty one hides the title beside it.
it.each([
  [428, { Data: { Title: 'OnboardingRequiredException', Detail: 'گام اول' } }, 'گام اول'],
  [428, { title: 'OnboardingRequiredException', detail: ' ' }, FALLBACK],
  [428, { title: 'OnboardingRequiredException', data: {} }, undefined],
  [428, { title: 'onboardingrequiredexception' }, undefined],
  [400, { title: 'OnboardingRequiredException' }, undefined],
])('recognises the demand to finish the setup: %i %j', (status, body, expected) => {
  expect(onboardingRequiredMessageOf(status, body)).toBe(expected);
});
