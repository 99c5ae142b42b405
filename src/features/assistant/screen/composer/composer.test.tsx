/*
 * Tests the speech hook and the composer, each by itself. For speech, the mocked listen keeps the
 * listener it was given in said, and the tests call that listener to play what a recogniser would
 * report. The composer is rendered with harmless default props that a test can override, and is
 * then pressed, submitted or inspected by testID. A small wrapper with its own state stands in for
 * an owner that starts streaming on send.
 */
import { act, fireEvent, renderHook, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { speech } from '@/platform/speech';
import type { SpeechListener } from '@/platform/speech.types';
import { showWidget } from '@/testing/render';
import { AssistantComposer } from './AssistantComposer';
import { useSpeechToText } from './useSpeechToText';

jest.mock('@/platform/speech', () => ({
  speech: { supported: true, askForMicrophone: jest.fn(), recognisers: jest.fn(), listen: jest.fn() },
}));

describe('speech', () => {
  const onText = jest.fn();
  const onFinal = jest.fn();
  const listening = { stop: jest.fn(), discard: jest.fn() };
  // The listener of the latest listen call. A second attempt replaces it, so said always speaks
  // for the attempt that is running.
  let said: SpeechListener;
  beforeEach(() => {
    jest.clearAllMocks();
    // Set again before each test, because clearAllMocks leaves implementations in place and some
    // tests replace this one.
    jest.mocked(speech.askForMicrophone).mockResolvedValue(true);
    jest.mocked(speech.recognisers).mockReturnValue([]);
    jest.mocked(speech.listen).mockImplementation((listener) => {
      said = listener;
      return listening;
    });
  });

  // Waiting for start inside act lets the permission be answered first, so that said is set when
  // this returns with the permission granted.
  const listenTo = async (draft: string) => {
    const { result, unmount } = await renderHook(() => useSpeechToText({ onText, onFinal }));
    await act(() => result.current.start(draft));
    return { result, unmount };
  };

  it('is written behind the draft, and handed over when it has ended', async () => {
    // The space at the end of the draft is trimmed and one is put back when joining, so the text
    // has a single space between draft and speech.
    const { result } = await listenTo('سلام ');
    expect(result.current.listening).toBe(true);
    await act(async () => said.onText('لنت', false));
    expect(onText).toHaveBeenLastCalledWith('سلام لنت');
    // A final result of nothing but a space still updates the text, but does not count as
    // something to hand over.
    await act(async () => said.onText(' ', true));
    expect(onFinal).not.toHaveBeenCalled();
    await act(async () => said.onText('لنت ترمز', true));
    expect(onFinal).toHaveBeenCalledWith('سلام لنت ترمز');
    // The final text alone does not end the listening; the recogniser has to report its end.
    await act(async () => said.onEnd());
    expect(result.current.listening).toBe(false);
  });

  it('says why it heard nothing, until the next start', async () => {
    const { result } = await listenTo('');
    await act(async () => said.onError('no-speech'));
    expect(result.current).toMatchObject({ listening: false, error: 'صدایی شنیده نشد.' });
    await act(() => result.current.start(''));
    expect(result.current.error).toBeNull();
    // A code without a text of its own gets the general message.
    await act(async () => said.onError('busy'));
    expect(result.current.error).toBe('تشخیص گفتار انجام نشد.');

    jest.mocked(speech.askForMicrophone).mockResolvedValue(false);
    await act(() => result.current.start(''));
    expect(result.current).toMatchObject({ listening: false, error: 'دسترسی میکروفون داده نشده است.' });
    // Three starts but two calls: the refused permission ended the last one before it could
    // listen.
    expect(speech.listen).toHaveBeenCalledTimes(2);
  });

  // Each row holds the words for the title, the recognisers installed, and the one expected at
  // each attempt, where undefined means the phone's own choice.
  it.each([
    ['is tried once with', ['set.one', 'com.google.android.tts'], [undefined, 'com.google.android.tts']],
    ['fails without', ['set.one'], [undefined]],
  ])('without Persian in the recogniser that is set %s another', async (_, installed, used) => {
    jest.mocked(speech.recognisers).mockReturnValue(installed);
    const { result } = await listenTo('');
    for (const recogniser of used) {
      expect(jest.mocked(speech.listen).mock.lastCall?.[1]).toBe(recogniser);
      // Holds on the second attempt too: the first failure is not shown while another recogniser
      // is still to be tried.
      expect(result.current).toMatchObject({ listening: true, error: null });
      await act(async () => {
        // The error only decides that another one is to be tried; the end that follows starts it.
        // When the named recogniser fails as well, the error is shown and there is no third
        // attempt.
        said.onError('language-not-supported');
        said.onEnd();
      });
    }
    expect(speech.listen).toHaveBeenCalledTimes(used.length);
    expect(result.current).toMatchObject({
      listening: false,
      error: 'زبان فارسی برای تشخیص گفتار روی این گوشی نصب نیست.',
    });
  });

  it('does not begin once it was discarded, or the screen left, while the permission was asked for', async () => {
    const { result, unmount } = await listenTo('');
    await act(async () => result.current.discard());
    // Exactly one call: start discards as well, but at that time there was nothing to discard.
    expect(listening.discard).toHaveBeenCalledTimes(1);
    expect(result.current.listening).toBe(false);
    // Keeps the permission question open, so that the screen can be left before it is answered.
    let allow = (_: boolean) => {};
    jest.mocked(speech.askForMicrophone).mockReturnValue(
      new Promise((resolve) => {
        allow = resolve;
      }),
    );
    await act(async () => void result.current.start(''));
    await unmount();
    await act(async () => allow(true));
    // The one call is from listenTo; the start that was waiting when the screen was left adds
    // none.
    expect(speech.listen).toHaveBeenCalledTimes(1);
  });
});

/** Begins an answer as soon as something is sent. */
function StreamingComposer({ onStop }: { onStop: () => void }) {
  // Never goes back to false, so the stop button stays for both later presses.
  const [streaming, setStreaming] = useState(false);
  return (
    <AssistantComposer
      value="سلام"
      onChangeText={() => {}}
      onSend={() => setStreaming(true)}
      onStop={onStop}
      streaming={streaming}
      retrySeconds={0}
    />
  );
}

describe('the composer', () => {
  const onSend = jest.fn();
  // No onCamera among the defaults, which is why the camera tool is missing from the sheet in the
  // last test.
  const show = (props: Partial<Parameters<typeof AssistantComposer>[0]> = {}) =>
    showWidget(
      <AssistantComposer
        value=""
        onChangeText={jest.fn()}
        onSend={onSend}
        onStop={jest.fn()}
        streaming={false}
        retrySeconds={0}
        onScan={jest.fn()}
        onAttach={jest.fn()}
        {...props}
      />,
    );
  const isDisabled = (testID: string) =>
    screen.getByTestId(testID).props.accessibilityState?.disabled === true;

  it('sends a text or waiting receipts, and nothing else', async () => {
    const { unmount } = await show({ value: ' \n' });
    expect(isDisabled('btn-assistant-send')).toBe(true);
    // Takes the way of the keyboard, which the disabled button does not block.
    await fireEvent(screen.getByTestId('input-assistant-question'), 'submitEditing');
    expect(onSend).not.toHaveBeenCalled();
    await unmount();
    await show({ attachedCount: 1 });
    await fireEvent.press(screen.getByTestId('btn-assistant-send'));
    expect(onSend).toHaveBeenCalledTimes(1);
  });

  it('does not stop with a double tap what the first tap has sent', async () => {
    const onStop = jest.fn();
    // Sets the clock by hand, since the composer compares the times of the two presses.
    const now = jest.spyOn(Date, 'now');
    await showWidget(<StreamingComposer onStop={onStop} />);
    const pressAt = async (button: string, time: number) => {
      now.mockReturnValue(time);
      await fireEvent.press(screen.getByTestId(`btn-assistant-${button}`));
    };
    await pressAt('send', 10_000);
    // 200 ms after sending is within the 500 of a double tap; the press at 11 000 comes 1000 ms
    // after and counts.
    await pressAt('stop', 10_200);
    expect(onStop).not.toHaveBeenCalled();
    await pressAt('stop', 11_000);
    expect(onStop).toHaveBeenCalledTimes(1);
    // Gives the real clock back to the tests that follow.
    now.mockRestore();
  });

  it('counts down the time until the next question, and still reads codes', async () => {
    // A text and receipts are both there, so only the wait can be what disables sending.
    await show({ value: 'سلام', retrySeconds: 12, attachedCount: 2 });
    expect(screen.getByText('می‌توانید ۱۲ ثانیهٔ دیگر پیام بفرستید.')).toBeTruthy();
    expect(screen.getByTestId('input-assistant-question').props.editable).toBe(false);
    expect(isDisabled('btn-assistant-send')).toBe(true);
    await fireEvent.press(screen.getByTestId('btn-assistant-menu'));
    expect(isDisabled('btn-assistant-scan')).toBe(false);
    expect(isDisabled('btn-assistant-attach')).toBe(true);
    expect(screen.getByText('عکس رسید از گالری (۲ عکس آماده)')).toBeTruthy();
    expect(screen.queryByTestId('btn-assistant-camera')).toBeNull();
  });
});
