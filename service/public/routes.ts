/*
 * Answers what can be asked for without an account: provinces and cities, pictures, the version of
 * the app, and the registration of a new business. The lists are fixed and built once when the
 * module loads, while registrations and the version policy live in the shared state. Provinces and
 * cities are served under two paths by the same handlers, one for the app and one for the public
 * site.
 */
import type { Context } from 'hono';
import { normalizeMobile } from '../../src/core/text/digits';
import { appVersionReply } from '../../src/fixtures/appUpdate';
import type { Area } from '../context';
import { placeholderPicture } from '../pictures';
import { ok, refuse } from '../replies';
import { readBody } from '../requests';

/**
 * The order counts here, because the ids are made from the positions; a province put in the middle
 * would shift the ids of those after it.
 */
const CITIES_BY_PROVINCE = {
  تهران: ['تهران', 'ری', 'شهریار', 'ورامین'],
  اصفهان: ['اصفهان', 'کاشان', 'نجف‌آباد'],
  فارس: ['شیراز', 'مرودشت', 'جهرم'],
  'خراسان رضوی': ['مشهد', 'نیشابور', 'سبزوار'],
  'آذربایجان شرقی': ['تبریز', 'مراغه', 'مرند'],
  خوزستان: ['اهواز', 'آبادان', 'دزفول'],
  گیلان: ['رشت', 'لاهیجان', 'بندر انزلی'],
  یزد: ['یزد', 'میبد', 'اردکان'],
};
/**
 * Ids count from 1, and a city's id is its province's id, a zero and its own position: the third
 * city of the second province gets 203.
 */
export const PROVINCES = Object.entries(CITIES_BY_PROVINCE).map(([meaning, cities], index) => ({
  id: String(index + 1),
  meaning,
  cities: cities.map((city, at) => ({ id: `${index + 1}0${at + 1}`, meaning: city })),
}));

/**
 * The list is sent whole, inactive markets included, so it is up to the client to heed isActive.
 */
const MARKETS = [
  { marketId: '1', marketName: 'بازار لوازم خانگی', isActive: true },
  { marketId: '2', marketName: 'بازار ابزار و یراق', isActive: true },
  { marketId: '3', marketName: 'بازار لوازم یدکی خودرو', isActive: true },
  { marketId: '4', marketName: 'بازار پوشاک', isActive: false },
];

/**
 * Leaves the cities out; they are fetched for one province at a time.
 */
const provinceList = () => ok(PROVINCES.map(({ id, meaning }) => ({ id, meaning })));
/**
 * An unknown province gives an empty list and not a refusal.
 */
const cityList = (c: Context) => ok(PROVINCES.find(({ id }) => id === c.req.param('province'))?.cities ?? []);

/**
 * Draws from the path alone, so a query string makes no difference to the picture.
 */
const drawPicture = (c: Context) =>
  c.body(placeholderPicture(new URL(c.req.url).pathname), 200, { 'content-type': 'image/svg+xml' });

export const publicArea: Area = ({ state, area, app }) => {
  const routes = area('public');
  routes.get('provinceList', provinceList);
  routes.get('cityList/:province', cityList);
  routes.get('logo/:name', drawPicture);

  routes.get('app/version', (c) => {
    // A client that does not name its version is taken to have 1.0.0.
    const installed = c.req.header('x-tejor-app-version') ?? '1.0.0';
    const reply = appVersionReply(installed);
    // A policy that was set overrides the fields of the usual reply. Without one, the installed
    // version is reported as the latest, so no newer version is announced, and the first release
    // note is left out.
    if (state.versionPolicy) return ok({ ...reply, ...state.versionPolicy });
    const [, ...releaseNotes] = reply.releaseNotes;
    return ok({ ...reply, latestVersion: installed, releaseNotes });
  });

  app.get('/erp/image/*', (c) => {
    // Looks for an upload under the rest of the path, and draws a placeholder when there is none,
    // so a picture without a file does not end in an error.
    const file = c.get('uploads').find(c.req.path.slice('/erp/image/'.length));
    return file ? c.body(file.bytes, 200, { 'content-type': file.type }) : drawPicture(c);
  });

  // The public site: what a business without an account needs.
  const site = app.basePath('/site/api');
  site.get('public/markets', () => ok(MARKETS));
  site.get('public/provinceList', provinceList);
  site.get('public/cityList/:province', cityList);
  site.post('user/register', async (c) => {
    const body = await readBody(c);
    // The number is brought to one form before it is compared, so that another way of writing it
    // does not get past the check for duplicates. A number that can't be read as a mobile is
    // refused together with a missing market.
    const mobileNumber = normalizeMobile(String(body.mobileNumber ?? ''));
    if (!body.marketId || !mobileNumber) return refuse(400);
    if (state.registrations.some((earlier) => earlier.mobileNumber === mobileNumber)) {
      return refuse(400, 'درخواستی با این شماره موبایل پیش از این ثبت شده است.');
    }
    // The normalized number has to come after the body, or the raw one would overwrite it and the
    // check above would miss a repeat.
    state.registrations.push({ ...body, mobileNumber });
    return ok();
  });
};
