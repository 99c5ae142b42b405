/*
 * Checks access to the menu, then loads one counterparty's account and lays out its sections. The
 * route gives the id, and the range and role set in the filter bar feed `useCustomerCard`, whose
 * answer comes as a summary and details that fail and are retried apart. Once there is a card, its
 * sections show what has arrived, and a failed part gets its own error among them. Until then
 * there are skeletons, or a single error when both parts have failed.
 */
import { router } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { useShopId } from '@/core/queries';
import { useRouteParams } from '@/core/routeParams';
import { useAccess } from '@/core/session/access';
import { shownText } from '@/core/writes/failures';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { AccessWait } from '@/frame/navigation/AccessWait';
import { NoAccess } from '@/frame/navigation/NoAccess';
import { CUSTOMER_CARD_MENU_PATH, CUSTOMER_CARD_TITLE } from '../access';
import { CARD_FAILED } from './api';
import { CounterpartyRolesCard } from './CounterpartyRolesCard';
import { CustomerCardAgingCard } from './CustomerCardAgingCard';
import { CustomerCardCreditCard } from './CustomerCardCreditCard';
import { CustomerCardFilterBar } from './CustomerCardFilterBar';
import { CustomerCardFinancialCard } from './CustomerCardFinancialCard';
import { CustomerCardHeaderCard } from './CustomerCardHeaderCard';
import { CustomerCardLedgerCard } from './CustomerCardLedgerCard';
import { CustomerCardOpenInvoicesCard } from './CustomerCardOpenInvoicesCard';
import { CustomerCardPerformanceCard } from './CustomerCardPerformanceCard';
import { FISCAL_YEAR, rangeOfDates } from './range';
import { CUSTOMER_ROLE, type CustomerCard } from './records';
import { firstRoleOf, isBlank, statementRoleOptionsOf } from './rules';
import { useCustomerCard } from './useCustomerCard';

const TEXTS = {
  noneChosen: 'طرف حسابی انتخاب نشده است.',
  howToChoose: 'کارت را از فهرست «کارت حساب طرف مقابل» باز کنید.',
  summaryFailed: 'وضعیت کلی و بُعدهای طرف مقابل بارگذاری نشد.',
  detailsFailed: 'بدهی‌ها، عملکرد و گردش حساب بارگذاری نشد.',
} as const;

/** Where one counterparty stands with the business. */
export function CustomerCardDetailScreen() {
  // Missing parameters become empty strings. An empty id is falsy, so it ends in the «none chosen»
  // state below and no query is started for it.
  const { id = '', name = '' } = useRouteParams<{ id: string; name: string }>();
  const access = useAccess();
  // Part of the key below, so a change of shop remounts the card as a change of id does, and the
  // range and role start afresh.
  const shop = useShopId();
  const isAllowed = access.can({ anyMenuPath: [CUSTOMER_CARD_MENU_PATH] });
  // The tab stays alive: another counterparty must find nothing of the last one.
  if (isAllowed && id) return <CounterpartyCard key={`${shop} ${id}`} id={id} listedName={name} />;
  // Reached while access isn't ready, when it is denied, or when no id came along. Readiness is
  // asked first, since a user whose access is still loading must not be told that they have none.
  return (
    <Frame>
      {!access.ready ? (
        <AccessWait access={access} />
      ) : isAllowed ? (
        <EmptyState testID="customer-card-missing" title={TEXTS.noneChosen} description={TEXTS.howToChoose} />
      ) : (
        <NoAccess testID="customer-card-denied" menu={CUSTOMER_CARD_TITLE} />
      )}
    </Frame>
  );
}

/**
 * The states with nothing to load leave `query` out, and `Screen` then gets no refresh handler.
 */
type FrameProps = { query?: { refreshing: boolean; refetch: () => void }; children: ReactNode };

/**
 * Back names its target route instead of going one step back, so it also works when that route
 * isn't beneath this screen in the stack.
 */
const Frame = ({ query, children }: FrameProps) => (
  <>
    <ScreenHeader
      testID="header-customer-card"
      title={CUSTOMER_CARD_TITLE}
      belowAppHeader
      onBack={() => router.dismissTo('/customer-card')}
    />
    <Screen
      testID="screen-customer-card"
      insetTop={false}
      onRefresh={query?.refetch}
      refreshing={query?.refreshing}
    >
      {children}
    </Screen>
  </>
);

function CounterpartyCard({ id, listedName }: { id: string; listedName: string }) {
  const [range, setRange] = useState(FISCAL_YEAR);
  // Null means that no role has been settled yet, neither by the user nor by the loaded roles. The
  // query needs a number even then, so it starts with `CUSTOMER_ROLE`.
  const [chosenRole, setRole] = useState<number | null>(null);
  const role = chosenRole ?? CUSTOMER_ROLE;
  const query = useCustomerCard(id, rangeOfDates(range.dates), role);
  const { card, summary, details, detailsPending } = query;
  // Undefined until a counterparty has arrived, which keeps the role open until then. The role is
  // set during render, not in an effect, so React drops this pass and renders again at once; the
  // null check keeps that from repeating.
  const roles = card?.counterparty?.roles;
  // Once only: what is entered later must not lead the user to another account.
  if (chosenRole === null && roles) setRole(firstRoleOf(roles));
  // One failed part alone is no failure here: the skeletons stay, as the other part may still
  // bring a card.
  if (!card) {
    return (
      <Frame query={query}>
        {summary.failed && details.failed ? (
          <CardFailure error={query.error} retrying={query.fetching} onRetry={query.refetch} />
        ) : (
          [120, 220, 320].map((height) => <Skeleton key={height} height={height} />)
        )}
      </Frame>
    );
  }
  const { header, counterparty, financial, credit } = card;
  // The heading takes the first name that isn't blank: with a blank business name and a filled
  // detail name it shows the latter. The name from the route is the last resort before an empty
  // string.
  return (
    <Frame query={query}>
      <CustomerCardHeaderCard
        name={[header.businessName, header.detailName, listedName].find((name) => !isBlank(name)) ?? ''}
        header={header}
        detailsPending={detailsPending}
      />
      <CustomerCardFilterBar
        range={range}
        onApplyRange={setRange}
        roleOptions={statementRoleOptionsOf(roles)}
        role={role}
        onRoleChange={setRole}
      />
      {summary.failed && (
        <ErrorState
          testID="customer-card-summary-error"
          message={TEXTS.summaryFailed}
          retrying={summary.fetching}
          onRetry={summary.retry}
        />
      )}
      {counterparty && <CounterpartyRolesCard roles={counterparty.roles} />}
      <CustomerCardFinancialCard
        counterparty={counterparty}
        financial={financial}
        credit={credit}
        detailsPending={detailsPending}
      />
      <CustomerCardPerformanceCard performance={card.performance} detailsPending={detailsPending} />
      <CustomerCardCreditCard credit={credit} detailsPending={detailsPending} />
      {details.failed && (
        <ErrorState
          testID="customer-card-details-error"
          message={TEXTS.detailsFailed}
          retrying={details.fetching}
          onRetry={details.retry}
        />
      )}
      <AccountSections card={card} detailsPending={detailsPending} />
    </Frame>
  );
}

type AccountSectionsProps = { card: CustomerCard; detailsPending: boolean };

/** What only the details bring. */
function AccountSections({ card, detailsPending }: AccountSectionsProps) {
  const { aging, openInvoices, statement } = card;
  // With none of the three there is one skeleton while the details are pending, and otherwise
  // nothing. As soon as one is there, the missing ones are simply left out.
  if (!aging && !openInvoices && !statement) return detailsPending ? <Skeleton height={220} /> : null;
  return (
    <>
      {aging && <CustomerCardAgingCard aging={aging} />}
      {openInvoices && <CustomerCardOpenInvoicesCard invoices={openInvoices} />}
      {statement && <CustomerCardLedgerCard statement={statement} />}
    </>
  );
}

type CardFailureProps = { error: Error | null; retrying: boolean; onRetry: () => void };

function CardFailure({ error, retrying, onRetry }: CardFailureProps) {
  // Keeps the last error seen, so the message survives `error` turning null during a retry. The
  // update during render ends by itself: on the next pass `error` equals `failure`, and only a
  // different error sets it again.
  const [failure, setFailure] = useState(error);
  // A retry forgets the failure, whose text stays until there is an answer.
  if (error && error !== failure) setFailure(error);
  return (
    <ErrorState
      testID="customer-card-error"
      message={shownText(failure, CARD_FAILED)}
      retrying={retrying}
      onRetry={onRetry}
    />
  );
}
