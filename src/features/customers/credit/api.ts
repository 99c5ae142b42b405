/*
 * Sends the requests about credits to the finance service. Reads pass on the abort signal of their
 * caller and give plain lists, while all changes go through `writeTo`. Adding and updating share
 * one path and differ in the method.
 */
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { type DomainValue, fetchDomain } from '@/core/lookups/domain';
import { writeTo } from '@/core/writes/writeTo';
import type { AddCreditBody, CreditLine, UpdateCreditBody } from './records';
import { CREDIT_TYPE_DOMAIN } from './rules';

export async function fetchCredits(ownerNetworkId: string, signal?: AbortSignal): Promise<CreditLine[]> {
  const { data } = await api.fin.post('credit/list', { ownerNetworkId }, { signal });
  return listOf(data);
}

export const fetchCreditTypes = (signal?: AbortSignal): Promise<DomainValue[]> =>
  fetchDomain(CREDIT_TYPE_DOMAIN, { langId: null, signal });

export const addCredit = (body: AddCreditBody) => writeTo<CreditLine>(api.fin, 'post', 'credit', body);

export const updateCredit = (body: UpdateCreditBody) => writeTo<CreditLine>(api.fin, 'put', 'credit', body);

/**
 * Takes a whole credit but sends only its id, in a list of one, as the endpoint expects
 * `creditIds`. Ending a credit sends a single `creditId` instead.
 */
export const deleteCredit = ({ creditId }: CreditLine) =>
  writeTo(api.fin, 'post', 'credit/del', { creditIds: [creditId] });

/** The server ends the credit today, and gives the guarantee cheque back. */
export const endCredit = ({ creditId }: Pick<CreditLine, 'creditId'>) =>
  writeTo(api.fin, 'post', 'credit/end', { creditId });
