import { useState } from 'react';

/** What was typed in the place of a customer's number. */
export type Recipient = { instead: string; text: string };

/** Where a document goes to: what was typed for one customer isn't meant for another. */
export const recipientOf = ({ instead, text }: Recipient, mobile: string) =>
  instead === mobile ? text : mobile;

/** `mobile`: the customer's number. The customer may become another one while the sheet is open. */
export function useRecipient(mobile: string) {
  const [recipient, setRecipient] = useState<Recipient>({ instead: mobile, text: mobile });
  return {
    recipient,
    mobile: recipientOf(recipient, mobile),
    setMobile: (text: string) => setRecipient({ instead: mobile, text }),
  };
}
