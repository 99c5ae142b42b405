/** The one request that moves an order between states. A field that is left out is not sent. */
export type OrderStateChangeBody = {
  orderHeaderId: string;
  /** True moves the order on, false sends it back. */
  stateForward?: boolean;
  /** Spelled as the server has it. True only when a proforma is issued. */
  IsPreOrder?: boolean | null;
  /** Hours that the issued proforma is valid for. */
  validTime?: number;
  /** The state that the client believes the order is in. */
  currentState?: string;
  markAsRejected?: boolean;
  /** True cancels the order. */
  doCancel?: boolean;
  /** The buyer's reason for sending a request back. */
  editStateBackDesc?: string;
};
