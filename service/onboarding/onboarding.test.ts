/*
 * Checks that entering a bank branch completes its onboarding step, and does so again after the
 * step is reopened. The state is read back through the service after each action, so the order of
 * the steps matters.
 */
import { BANKS } from '../../src/fixtures/bankDefinitions';
import type { OnboardingStep } from '../../src/frame/onboarding/onboarding';
import { ACCOUNTANT, MANAGER_IN_SETUP, SELLER } from '../accounts';
import { type Call, createTestClient } from '../testClient';

/**
 * Gives undefined when the step isn't in the list.
 */
const stateOf = async (call: Call, step: string) =>
  (await call<{ list: OnboardingStep[] }>('GET', 'buz/onboarding')).data.list.find(
    ({ code }) => code === step,
  )?.state;

const addBranch = async (call: Call, branchNo: string) => {
  const branch = { ...BANKS[0], branchName: 'نو', branchNo, address: 'تهران', isActive: true };
  expect((await call('POST', 'fin/branch', branch)).status).toBe(200);
};

test('a step is done once its data is entered, also after it was opened again for all', async () => {
  const { signIn } = createTestClient();
  const manager = await signIn(MANAGER_IN_SETUP);
  expect(await stateOf(manager, 'bank-branches')).toBe('Open');
  await addBranch(manager, '901');
  expect(await stateOf(manager, 'bank-branches')).toBe('Done');

  const [seller, accountant] = [await signIn(SELLER), await signIn(ACCOUNTANT)];
  // One user reopens the step and another sees it open, so the state isn't kept per user. The
  // accountant's new branch then completes it for the seller too.
  await seller('PUT', 'buz/onboarding/bank-branches', { action: 'reopen' });
  expect(await stateOf(accountant, 'bank-branches')).toBe('Open');
  await addBranch(accountant, '902');
  expect(await stateOf(seller, 'bank-branches')).toBe('Done');
});
