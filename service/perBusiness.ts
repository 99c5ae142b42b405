import type { Business } from './accounts';

/** What `make` gives for a business: made when it is first asked for, and the same for all who work there. */
export function perBusiness<Made, Of extends Pick<Business, 'shopId'> = Business>(
  make: (business: Of) => Made,
) {
  const known = new Map<string, Made>();
  return (business: Of): Made => {
    const made = known.get(business.shopId) ?? make(business);
    known.set(business.shopId, made);
    return made;
  };
}
