import type { Href } from 'expo-router';

export const PERSONNEL_ROUTE = '/personnel-management';
/** Stands in the place of an id, and opens an empty record. */
export const NEW_PERSONNEL_ID = 'new';

export const employeeRoute = (id: string): Href => ({ pathname: `${PERSONNEL_ROUTE}/[id]`, params: { id } });
