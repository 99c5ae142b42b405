/*
 * Describes how the writes of the setup steps, the password and the messages should end when a
 * colleague writes too, and hands these cases to simulate. Each case reads its result back from
 * the service: a step's state, the password that opens the account, or the seen marks of the
 * messages. The setup cases run as a manager in setup and share one builder, while the password
 * case first has to obtain a code by way of a captcha.
 */
import { fetchMessages, messageWrites } from '@/frame/messages/messages';
import { fetchOnboarding, onboardingWrites, type StepAction } from '@/frame/onboarding/onboarding';
import { writePassword } from '@/frame/password/api';
import { MANAGER_IN_SETUP, PASSWORD, SELLER } from '../accounts';
import { type Kind, simulate } from './simulate';
import type { World } from './world';

async function openStep({ colleague }: World, code: string) {
  const read = async () => (await fetchOnboarding()).steps.find((one) => one.code === code);
  const step = await read();
  if (!step) throw new Error(`No step ${code}.`);
  return {
    step,
    held: async () => (await read())?.state,
    // Without a second argument the colleague acts on the step under test. Another code reaches a
    // neighbouring step, whose change must leave this one's state alone.
    act: (action: StepAction, other = code) => colleague('PUT', `buz/onboarding/${other}`, { action }),
  };
}

/**
 * The last pair holds the colleague's action and the state it leaves. For 'confirm' on
 * 'bank-branches' the press gives 'Done', while a colleague's 'defer' stops it at 'Deferred'.
 * Deferring 'bank-accounts' is expected to change nothing, so that case reuses the same after.
 */
const setupStep = (
  action: StepAction,
  code: string,
  after: string,
  [opposite, afterOpposite]: [StepAction, string],
): Kind => ({
  name: `${action} a step of the setup`,
  writes: ['PUT buz/onboarding/*'],
  cases: ['elsewhere'],
  by: MANAGER_IN_SETUP,
  async open(world) {
    const { step, held, act } = await openStep(world, code);
    return {
      press: (form) => onboardingWrites.change({ step, action }, form),
      held,
      after,
      opposite: { act: () => act(opposite), after: afterOpposite, stops: true },
      elsewhere: { act: () => act('defer', 'bank-accounts'), after },
    };
  },
});

/** Which of the passwords opens the account. */
async function passwordOf({ colleague }: World): Promise<string | undefined> {
  // The password can't be read, so it is found by logging in with the candidates until one gets
  // status 200. A password used in a case must be in this list, or the result is undefined.
  for (const password of [PASSWORD, 'new', 'newer', 'other']) {
    const { status } = await colleague('POST', 'sec/login', { mobileNumber: SELLER, password });
    if (status === 200) return password;
  }
  return undefined;
}

async function codeFor({ colleague }: World): Promise<string> {
  // The order counts: the captcha is requested first, then its answer is read from the control
  // route, and the id and answer go together into the request for the code.
  const { captchaId } = (await colleague<{ captchaId: string }>('GET', 'sec/captcha')).data;
  const { captcha } = (await colleague<{ captcha: { answer: string } }>('GET', '/control/state')).data;
  const body = { mobileNumber: SELLER, captchaId, captchaAnswer: captcha.answer, changePassword: true };
  return (await colleague<string>('POST', 'sec/sentOtp', body)).data;
}

const KINDS: Kind[] = [
  setupStep('confirm', 'bank-branches', 'Done', ['defer', 'Deferred']),
  setupStep('defer', 'bank-branches', 'Deferred', ['confirm', 'Done']),
  setupStep('reopen', 'warehouses', 'Open', ['confirm', 'Done']),
  {
    name: 'create the chart of accounts',
    writes: ['POST fin/account/default'],
    by: MANAGER_IN_SETUP,
    async open(world) {
      const { step, held } = await openStep(world, 'chart-of-accounts');
      return {
        press: (form) => onboardingWrites.createTree({ step }, form),
        // The state alone can't tell who created the accounts, as it is 'Done' either way. The
        // count can: 1 after the user's own request, 0 when the colleague's came first and the
        // press had nothing left to send.
        held: async () => [await held(), world.countOf(['POST fin/account/default'])],
        after: ['Done', 1],
        // Theirs is the only one.
        opposite: {
          act: () => world.colleague('POST', 'fin/account/default', {}),
          after: ['Done', 0],
          stops: false,
        },
      };
    },
  },
  {
    name: 'change the password',
    writes: ['POST sec/changePassword'],
    cases: ['corrected'],
    async open(world) {
      // One code serves the press, its correction and the colleague's change, so they compete for
      // the same code.
      const otp = Number(await codeFor(world));
      const flow = { mobile: SELLER, sentAt: 0, devOtp: null };
      const bodyOf = (password: string) => ({ otp, newPassword: password, confirmPassword: password });
      return {
        press: () => writePassword({ ...bodyOf('new'), flow }),
        held: () => passwordOf(world),
        after: 'new',
        corrected: { press: () => writePassword({ ...bodyOf('newer'), flow }), after: 'newer' },
        opposite: {
          act: () => world.colleague('POST', 'sec/changePassword', bodyOf('other')),
          after: 'other',
          stops: true,
        },
      };
    },
  },
  {
    name: 'read a message',
    writes: ['PUT user/message/seen/*'],
    async open({ colleague }) {
      // The marks come in list order. The press sets the first and the colleague the second, so
      // neither stops the other and both are held.
      const seen = async () => (await fetchMessages()).map(({ isSeen }) => isSeen);
      const see = () => colleague('PUT', 'user/message/seen/dev-2');
      return {
        press: () => messageWrites.see('dev-1'),
        held: seen,
        after: [true, false, true, false, true],
        opposite: { act: see, after: [true, true, true, false, true], stops: false },
      };
    },
  },
  {
    name: 'read all messages',
    writes: ['PUT user/message/seenAll'],
    async open({ colleague }) {
      return {
        press: () => messageWrites.seeAll(),
        held: async () => (await fetchMessages()).every(({ isSeen }) => isSeen),
        after: true,
        opposite: { act: () => colleague('PUT', 'user/message/seen/dev-2'), after: true, stops: false },
      };
    },
  },
];

simulate(KINDS);
