/**
 * The chat service: plain JSON and streams of events, without the envelope of the others. `answers.ts` says what it
 * understands, `tools.ts` for whom. A message can also ask for a fault:
 *
 *     خطا        the answer breaks off with a failure         ممنوع     the service stops its answer itself
 *     قطع شو     the connection is lost in the middle         ۴۲۹       too many messages: wait 5 seconds
 *     ۴۰۰ تکه    an answer of so many pieces               … قطع شو   lost after the answer to the rest has come
 *
 * Refused tokens, failures and lost answers come from `/control/tokens` and `/control/rules`, and
 *
 *     POST /control/assistant { pace?, upload?, barcode?, expireActions? }
 *
 * sets the pauses before a word and another event (`{ wordMs, eventMs }`), refuses the next photo ("low_quality",
 * "crop_required"), chooses what barcodes name ("product", "document", "nothing"), and lets prepared actions expire.
 */
import type { Area } from '../context';
import { placeholderPicture } from '../pictures';
import { requireSession } from '../requests';
import * as attachments from './attachments';
import * as cards from './cards';
import * as messages from './messages';
import { changeSettings } from './settings';
import { toolsOf } from './tools';

export const assistantArea: Area = ({ area, control }) => {
  const chat = area('chat');

  chat.get('capabilities', (c) =>
    Response.json({
      tools: toolsOf(requireSession(c).business),
      attachments: attachments.mayPrepareReceipts(c),
    }),
  );
  chat.get('welcome', cards.showDashboard);

  chat.post('messages', messages.sendMessage);
  chat.get('sessions/:id/messages', messages.listMessages);
  chat.post('sessions/:id/feedback', messages.rate);
  chat.delete('sessions/:id/feedback', messages.removeRating);

  chat.post('products/page', cards.listProducts);
  chat.post('actions/:id/:decision{confirm|cancel}', cards.decide);
  chat.post('tables/xlsx', cards.downloadTable);

  chat.post('attachments', attachments.keepPhoto);
  chat.post('attachments/suggest-box', attachments.suggestCrop);
  chat.get('attachments/:id/image', attachments.showPhoto);
  chat.post('receipts/prepare', attachments.prepareReceipt);
  for (const path of ['help/images/:name', 'documents/:name']) {
    chat.get(path, (c) => c.body(placeholderPicture(c.req.path), 200, { 'content-type': 'image/svg+xml' }));
  }
  chat.post('barcode', attachments.readBarcode);

  control.post('assistant', changeSettings);
};
