import { test } from 'node:test';
import type { SupportTicket } from '../src/features/support/records';
import { SUPPORT_APPROVAL_ID, SUPPORT_STATUS_ID } from '../src/features/support/states';
import { choosePhoto } from './attach';
import { type Ask, appUnderTest, SELLER } from './harness';

const app = appUnderTest();
const { resolved, closed } = SUPPORT_STATUS_ID;

const ticketsOf = async (ask: Ask) => (await ask<{ list: SupportTicket[] }>('support/ticket/list', {})).list;

async function openTickets() {
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open('/support-tickets');
  await app.seeScreen('support-tickets-list');
}

async function addPhoto(testID: string) {
  await choosePhoto(app, `${testID}-files`);
  await app.tap(`${testID}-cropper-whole`);
  await app.seeScreen(`${testID}-view-0`);
}

test('a ticket with a photo is created once, though its answer is lost', async () => {
  const title = 'چاپ رسید کار نمی‌کند';
  await openTickets();
  await app.tap('btn-support-new');
  await app.tap('input-support-system');
  await app.page.getByText('انبار', { exact: true }).last().click();
  await app.type('input-support-title', title);
  await addPhoto('support-new-photos');
  await app.control('rules', { path: '*/support/ticket/', lose: true });
  await app.tap('btn-support-new-save');
  await app.seeScreen('support-ticket-body');
  await app.page.getByRole('button', { name: /^نمایش تصویر photo-/ }).click();
  const picture = app.page.locator('[data-testid$="-preview"] img');
  await picture.waitFor();
  await app.page.waitForFunction(() => {
    const image = document.querySelector<HTMLImageElement>('[data-testid$="-preview"] img');
    return !!image?.naturalWidth;
  });
  const created = (await ticketsOf(await app.askAs(SELLER))).filter((ticket) => ticket.title === title);
  if (created.length !== 1) throw new Error(`It was created ${created.length} times.`);
});

test('photos that did not get through with their ticket wait in its reply', async () => {
  await openTickets();
  await app.tap('btn-support-new');
  await app.tap('input-support-system');
  await app.page.getByText('انبار', { exact: true }).last().click();
  await app.type('input-support-title', 'رسید خوانا نیست');
  await addPhoto('support-new-photos');
  await app.control('rules', { path: '*/support/message/*/attachment', status: 500 });
  await app.tap('btn-support-new-save');
  await app.seeScreen('support-photos-missing');
  await app.type('input-support-reply', 'عکس همین است.');
  await app.tap('btn-back');
  await app.page.getByRole('button', { name: /رسید خوانا نیست/ }).click();
  await app.seeScreen('support-reply-photos-view-0');
  await app.tap('btn-support-reply-send');
  await app.page.getByTestId('support-photos-missing').waitFor({ state: 'detached' });
  await app.see('عکس همین است.');
  await app.page.getByRole('button', { name: /^نمایش تصویر photo-/ }).waitFor();
});

test('a draft is sent, answered by the desk, replied to and closed', async () => {
  const ask = await app.askAs(SELLER);
  const draft = (await ticketsOf(ask)).find(
    ({ approvalStateId }) => approvalStateId === SUPPORT_APPROVAL_ID.draft,
  );
  const id = draft?.ticketId ?? '';
  await openTickets();
  await app.tap(`support-ticket-${id}`);
  await app.tap('btn-support-submit-draft');
  await app.tap('sheet-support-submit-confirm');
  await app.seeScreen('support-reply');

  const { ticketNo } = await ask<SupportTicket>(`support/ticket/${id}`);
  await app.type('input-support-reply', 'نمونه‌ای هم می‌فرستم.');
  // Looking at the history takes nothing away.
  await app.tap('support-ticket-tabs-history');
  await app.seeScreen('support-history');
  await app.tap('support-ticket-tabs-details');
  await app.tap('btn-support-reply-send');
  await app.see('نمونه‌ای هم می‌فرستم.');

  await app.control('support', { ticketNo, text: 'گزارش آماده شد.', statusId: resolved });
  await app.tap('btn-back');
  await app.see(/^۴۶ درخواست$/);
  await app.tap(`support-ticket-${id}`);
  await app.seeScreen('support-reply');
  await app.open(`/support-tickets/${id}`);
  await app.see('گزارش آماده شد.');
  await app.tap('btn-support-status');
  await app.tap(`support-status-targets-${closed}`);
  await app.tap('btn-support-status-confirm');
  await app.page.getByTestId('badge-support-status').getByText('بسته شده').waitFor();
  await app.page.getByTestId('support-reply').waitFor({ state: 'hidden' });
});
