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

it('knows the own host of the service by scheme, host and port', () => {
  expect(isServiceUrl('http://localhost:4000/erp/image/a.png')).toBe(true);
  expect(isServiceUrl('https://localhost:4000/a.png')).toBe(false);
  expect(isServiceUrl('http://localhost:4001/a.png')).toBe(false);
  expect(isServiceUrl('http://localhost:4000@elsewhere.example/')).toBe(false);
  const config = buildAppConfig({
    extra: {
      apiRoot: 'https://a.example/erp',
      furtherOrigins: 'https://reports.a.example, https://b.example:81',
    },
    version: undefined,
  });
  const urls = [
    'https://reports.a.example/1',
    'https://b.example:81/',
    'https://b.example/',
    'https://x.a.example/',
  ];
  expect(urls.map((url) => isServiceUrl(url, config))).toEqual([true, true, false, false]);
});
