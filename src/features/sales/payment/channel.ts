import { createContext, use } from 'react';
import type { PaymentChannel } from './rules';

type PaymentChannelValue = {
  channel: PaymentChannel;
  /** The seller whose accounts take the buyer's transfers. */
  payeeOwnerNetworkId?: string | null;
};

/** Tells the sections below a payment screen for whom they work; the seller's screen provides nothing. */
export const PaymentChannelContext = createContext<PaymentChannelValue>({ channel: 'faceToFace' });

export const usePaymentChannel = () => use(PaymentChannelContext);
