import type { FlashListRef } from '@shopify/flash-list';
import { type ReactElement, useEffect, useRef } from 'react';
import { Platform } from 'react-native';
import type { AccessState } from '@/core/access';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import type { CreditCustomerRow } from '../../sales/payment/records';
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
  const list = useRef<FlashListRef<Part>>(null);
  const permissions = creditPermissions((role) => access.can({ anyRole: [role] }));

  // biome-ignore lint/correctness/useExhaustiveDependencies: each question starts at the top.
  useEffect(() => {
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [question]);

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
          // With a key, as a row that is used again must not show the full amount of another customer.
          <CustomerBody
            key={id}
            customer={customer}
            isOpen={isOpen}
            access={access}
            permissions={permissions}
            show={show}
          />
        );
      }}
      stickyHeaderIndices={customers.map((_, index) => index * 2)}
      stickyHeaderConfig={STICKY}
      ListEmptyComponent={empty}
      refreshControl={<PullToRefresh query={query} />}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
    />
  );
}
