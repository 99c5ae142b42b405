/** A row of one of the service's domain lists. */
export type DomainValue = { id: string; meaning: string };
