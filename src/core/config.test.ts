import { buildAppConfig, buildServiceUrls, hidesDevOtp, isServiceUrl, showsDevOtp } from './config';

it.each([
  ['https://a.example/erp//', 'https://a.example/site/api/'],
  ['https://a.example/myerp', 'https://a.example/myerp/site/api/'],
  ['https://a.example/app', 'https://a.example/app/site/api/'],
])('finds the public site beside %s', (apiRoot, site) => {
  expect(buildServiceUrls(apiRoot).site).toBe(site);
});

it('gives each service area its root', () => {
  const urls = buildServiceUrls('https://a.example/erp/');
  expect(urls).toMatchObject({
    root: 'https://a.example/erp/api/',
    sec: 'https://a.example/erp/api/sec/',
    image: 'https://a.example/erp/image/',
  });
});

it('falls back for settings that are missing, not for those that are odd', () => {
  expect(buildAppConfig({ extra: {}, version: undefined })).toMatchObject({
    appEnv: 'dev',
    brand: 'tejorix',
    installChannel: 'direct',
    version: '0.0.0',
    pushProvider: 'none',
  });
  const odd = buildAppConfig({ extra: { appEnv: '', apiRoot: '', pushProvider: 'FCM' }, version: '2.1.0' });
  expect(odd).toMatchObject({ appEnv: '', pushProvider: 'none', version: '2.1.0' });
  expect(odd.apiRoot).toMatch(/\/erp$/);
});

it('shows one-time codes of non-production services only, and never those of the development number', () => {
  expect(showsDevOtp('HTTP://LOCALHOST:99/x')).toBe(true);
  expect(showsDevOtp('https://tejorix.example/erp')).toBe(false);
  expect(showsDevOtp('no url')).toBe(false);
  expect(hidesDevOtp('+98 (935) 728-4663')).toBe(true);
  expect(hidesDevOtp('۰۹۳۵۷۲۸۴۶۶۳')).toBe(true);
});

describe('the addresses to which a token may go', () => {
  const config = buildAppConfig({
    extra: {
      apiRoot: 'https://a.example/erp',
      furtherOrigins: 'https://reports.a.example, https://b.example:81',
    },
    version: undefined,
  });

  it.each([
    'https://a.example/erp/image/a b.png',
    'https://a.example',
    'https://a.example:443/تصویر.png?size=2',
    'HTTPS://A.example/a@2x.png',
    'https://reports.a.example/1',
    'https://b.example:81/',
  ])('%j is the service', (url) => expect(isServiceUrl(url, config)).toBe(true));

  // For some of these, one loader of the phone asks the service, and another loader asks a foreign host.
  it.each([
    'http://a.example/a.png',
    'https://a.example:444/a.png',
    'https://b.example/a.png',
    'https://x.a.example/a.png',
    'https://a.example.evil.example/a.png',
    'https://a.example./a.png',
    'https://a.example@evil.example/a.png',
    'https://a.example:443@evil.example/a.png',
    'https://a.example\\@evil.example/a.png',
    'https://a.example%2f@evil.example/a.png',
    'https://a.example\t@evil.example/a.png',
    'https://a.example\n.evil.example/a.png',
    'https://a.example?@evil.example/a.png',
    'https://a.example#@evil.example/a.png',
    'https://evil.example\\a.example/a.png',
    ' https://a.example/a.png',
    'https:/a.example/a.png',
    'https:\\\\a.example/a.png',
    '//a.example/a.png',
    'a.example/a.png',
    '',
  ])('%j is not', (url) => expect(isServiceUrl(url, config)).toBe(false));
});
