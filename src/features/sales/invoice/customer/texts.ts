import { toPersianDigits } from '@/core/text/digits';
import { formatJalaliDateTime } from '@/design/format/dates';
import { digitsOnly, formatCode, MISSING } from '@/design/format/money';
import { buyerBalance, buyerLocation } from '../../newSale/rules';
import type { BuyerListRow, OrderHeader } from '../records';

export function customerTitle(name: string, detailCode: OrderHeader['detailCode']): string {
  const shownName = name.trim() || MISSING;
  return detailCode == null || detailCode === ''
    ? shownName
    : `${toPersianDigits(detailCode)} - ${shownName}`;
}

/** A mobile number in groups, any other number as it stands. Plain spaces would turn the order of the groups. */
export function groupedMobile(mobile: string | null | undefined): string {
  const groups = /^(\d{4})(\d{3})(\d{4})$/.exec(digitsOnly(mobile ?? ''));
  return groups ? toPersianDigits(groups.slice(1).join('\u00a0')) : formatCode(mobile);
}

export function registeredAt(insertDate: OrderHeader['insertDate']): string {
  const { date, time } = formatJalaliDateTime(insertDate);
  return time ? `${date}\u00a0•\u00a0${time}` : date;
}

/** Unlike a balance of zero, one that the service leaves out stays empty. */
const NO_AMOUNT = ' ';

/** A customer among those that an order can be given to. */
export function changeCustomerLabel(buyer: BuyerListRow): string {
  const { detailCode, shopName, fullName, remDebit, remDebitStr, remCreditStr } = buyer;
  const balance = buyerBalance({
    remDebit,
    remDebitStr: remDebitStr || NO_AMOUNT,
    remCreditStr: remCreditStr || NO_AMOUNT,
  });
  const label = [`${detailCode ?? ''} - ${shopName || fullName || ''}`, buyerLocation(buyer), balance]
    .filter(Boolean)
    .join(' | ');
  // The service joins names from parts, and writes a missing part so.
  return toPersianDigits(label.replaceAll('null', ''));
}
