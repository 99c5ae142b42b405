/*
 * Shows one invoice, read by the `id` of its route, or an error with a way back when it cannot be
 * read. `useInvoice` supplies the data and `useInvoiceSheets` the state of what is open over it.
 * Both are called once here and handed down, so the heading, the body and the sheets work on the
 * same invoice and any of them can open a sheet that is drawn at the end.
 */
import { useRouter } from 'expo-router';
import { useLastingFailure } from '@/core/lastingFailure';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { AppButton } from '@/design/feedback/AppButton';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { useSaleKind } from '../kinds';
import { InvoiceBody } from './InvoiceBody';
import { InvoiceSheets, useInvoiceSheets } from './InvoiceSheets';
import { canRegisterPurchase } from './purchase';
import { useInvoice } from './useInvoice';

const TEXTS = {
  title: (noun: string) => `فروش ${noun}`,
  registerPurchase: 'ثبت خرید',
  notFound: 'این فاکتور پیدا نشد یا دریافت آن انجام نشد.',
  toList: 'بازگشت به فهرست',
} as const;

/** The seller's invoice of one sale, from its draft to the way to payment. */
export function SaleInvoiceScreen() {
  const { id = '' } = useRouteParams<{ id?: string }>();
  const router = useRouter();
  const { noun, basePath } = useSaleKind();
  const invoice = useInvoice(id);
  const sheets = useInvoiceSheets(id, invoice);
  const { header, headerQuery, summary, poNo } = invoice;
  // `retry` repeats the reading of the header, the one thing this screen cannot do without.
  const { failure, retry } = useLastingFailure(headerQuery, !header, false);
  const title = TEXTS.title(noun);
  // Goes back to the list already in the history where there is one, instead of stacking another
  // on top.
  const toList = () => router.dismissTo(basePath);

  // Only an invoice that was never read gives way to the error. With a header at hand, a failed
  // rereading leaves the invoice on the screen.
  if (failure && !header) {
    return (
      <>
        <ScreenHeader testID="header-sale-invoice" title={title} onBack={toList} />
        <Screen testID="sale-invoice-error" insetTop={false}>
          <ErrorState message={TEXTS.notFound} retrying={headerQuery.isFetching} onRetry={retry} />
          <AppButton
            testID="btn-sale-invoice-to-list"
            variant="secondary"
            title={TEXTS.toList}
            onPress={toList}
          />
        </Screen>
      </>
    );
  }
  // The number joins the title once it is known: 7 for goods reads «فروش کالا ۷».
  return (
    <>
      <ScreenHeader
        testID="header-sale-invoice"
        title={poNo ? `${title} ${toPersianDigits(poNo)}` : title}
        onBack={toList}
        action={
          canRegisterPurchase(summary) && (
            <AppButton
              testID="btn-sale-purchase"
              variant="secondary"
              title={TEXTS.registerPurchase}
              onPress={() => sheets.show({ name: 'purchase' })}
            />
          )
        }
      />
      <Screen testID="screen-sale-invoice" scroll={false} insetTop={false}>
        <InvoiceBody id={id} invoice={invoice} sheets={sheets} />
      </Screen>
      <InvoiceSheets id={id} invoice={invoice} sheets={sheets} />
    </>
  );
}
