import { type AccessRule, useAccess } from '@/core/session/access';

const ALLOCATION_RULE: AccessRule = { anyRole: ['ProductServiceAllocation'] };
const PROFORMA_ISSUE_RULE: AccessRule = { anyRole: ['ProductServiceProformaIssue'] };

/** What a seller may do with an invoice beyond editing it. Both are false until the rights are known. */
export function useSaleActionAccess() {
  const { can } = useAccess();
  return { canAllocate: can(ALLOCATION_RULE), canIssueProforma: can(PROFORMA_ISSUE_RULE) };
}
