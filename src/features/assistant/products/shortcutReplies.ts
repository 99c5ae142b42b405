import type { ShortcutReply } from '../cards/bubble/AssistantBubble';

/** The first that fits an answer decides. */
const QUESTIONS: readonly { asks: readonly RegExp[]; replies: readonly string[] }[] = [
  { asks: [/رسید دریافت/, /ثبت\s*کنم\s*[؟?]/], replies: ['بله، ثبت کن'] },
  { asks: [/همین مشتری است\s*[؟?]/], replies: ['بله'] },
  {
    asks: [/داخل\u0650?\s*شبکه/, /منبع\u0650?\s*بیرونی/, /[؟?]/],
    replies: ['خرید داخل شبکه', 'از منبع بیرونی'],
  },
];

/** What can be answered to a question of the assistant with one press. */
export function shortcutRepliesFor(answer: string): ShortcutReply[] {
  const question = QUESTIONS.find(({ asks }) => asks.every((words) => words.test(answer)));
  return (question?.replies ?? []).map((reply) => ({ label: reply, text: reply }));
}
