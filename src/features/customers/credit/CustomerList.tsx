import type { FlashListRef } from '@shopify/flash-list';
import { type ReactElement, useEffect, useRef } from 'react';
import { Platform } from 'react-native';
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import type { AccessState } from '@/core/session/access';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import type { OpenCreditSheet } from './CreditSheet';
import { CustomerBody } from './CustomerBody';
import { CustomerHeader } from './CustomerHeader';
import { creditPermissions } from './rules';

type CustomerListProps = {
  customers: readonly CreditCustomerRow[];
  /** What the customers answer; the answer to another question is shown from its top. */
  question: string;
  openId: string | null;
  onToggle: (ownerNetworkId: string) => void;
  access: AccessState;
  query: { isRefetching: boolean; refetch: () => unknown };
  show: (sheet: OpenCreditSheet) => void;
  empty: ReactElement;
};

/** The header of a customer is a row of its own, as it sticks to the top while the rest scrolls under it. */
type Part = { customer: CreditCustomerRow; part: 'header' | 'body' };

const partsOf = (customers: readonly CreditCustomerRow[]): Part[] =>
  customers.flatMap((customer) => [
    { customer, part: 'header' },
    { customer, part: 'body' },
  ]);

const STICKY = { hideRelatedCell: true, useNativeDriver: Platform.OS !== 'web' };

/** Scrolls to what the user is looking at when that moves. */
function useCustomersInView(
  customers: readonly CreditCustomerRow[],
  question: string,
  openId: string | null,
) {
  const list = useRef<FlashListRef<Part>>(null);
  const placeOf = (id: string | null) => customers.findIndex(({ ownerNetworkId }) => ownerNetworkId === id);
  const openPlace = placeOf(openId);
  const shown = useRef({ question, openId, openPlace });

  // biome-ignore lint/correctness/useExhaustiveDependencies: other changes of the customers move nothing.
  useEffect(() => {
    const last = shown.current;
    shown.current = { question, openId, openPlace };
    if (question !== last.question) {
      list.current?.scrollToOffset({ offset: 0, animated: false });
    } else if (openId !== last.openId) {
      // Closing a tall customer pulls up those below it, also the one that was tapped.
      const place = placeOf(openId ?? last.openId);
      const header = place < 0 ? undefined : list.current?.getLayout(place * 2);
      if (header && header.y < (list.current?.getAbsoluteLastScrollOffset() ?? 0)) {
        list.current?.scrollToOffset({ offset: header.y, animated: false });
      }
    } else if (openPlace !== last.openPlace && openPlace >= 0) {
      // A changed credit gives its customer another place in the order.
      void list.current?.scrollToIndex({ index: openPlace * 2, animated: false });
    }
  }, [question, openId, openPlace]);
  return list;
}

export function CustomerList({
  customers,
  question,
  openId,
  onToggle,
  access,
  query,
  show,
  empty,
}: CustomerListProps) {
  const list = useCustomersInView(customers, question, openId);
  const permissions = creditPermissions((role) => access.can({ anyRole: [role] }));

  return (
    <FlashList
      ref={list}
      testID="credits-list"
      data={partsOf(customers)}
      keyExtractor={({ customer, part }) => `${part}-${customer.ownerNetworkId}`}
      getItemType={({ part }) => part}
      renderItem={({ item: { customer, part } }) => {
        const id = customer.ownerNetworkId;
        const isOpen = id === openId;
        return part === 'header' ? (
          <CustomerHeader customer={customer} isOpen={isOpen} onPress={() => onToggle(id)} />
        ) : (
          <CustomerBody
            customer={customer}
            isOpen={isOpen}
            access={access}
            permissions={permissions}
            show={show}
          />
        );
      }}
      maintainVisibleContentPosition={{ disabled: true }}
      stickyHeaderIndices={customers.map((_, index) => index * 2)}
      stickyHeaderConfig={STICKY}
      ListEmptyComponent={empty}
      refreshControl={<PullToRefresh query={query} />}
      showsVerticalScrollIndicator={false}
    />
  );
}
