import { createContext, use } from 'react';
import type { PaymentChannel } from './rules';
import type { PaidOrder } from './writes';

type PaymentChannelValue = {
  channel: PaymentChannel;
  /** The grade of the buyer with the seller, under which the payment plan is read. */
  shopGradeId?: string | null;
  /** The seller whose accounts take the buyer's transfers. */
  payeeOwnerNetworkId?: string | null;
};

/** Tells the sections below a payment screen for whom they work. */
export const PaymentChannelContext = createContext<PaymentChannelValue>({ channel: 'faceToFace' });

export const usePaymentChannel = () => use(PaymentChannelContext);

export function usePaidOrder(orderHeaderId: string): PaidOrder {
  const { channel, shopGradeId } = usePaymentChannel();
  return { orderHeaderId, shopGradeId, channel };
}
