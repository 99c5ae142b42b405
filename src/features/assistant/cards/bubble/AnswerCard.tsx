/*
 * Turns one card of an assistant message into the component that draws it, chosen by the card's
 * kind. CardActions is the bundle of handlers and lookups that the conversation passes down;
 * nearly all of it is optional, and each case picks what its component needs. Handlers that
 * concern a particular card get its index bound here, so the components below don't know their
 * place in the message. The module holds no state: decisions, codes and quantities are read from
 * the props at each render.
 */
import type { ReactNode } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { useTheme } from '@/design/theme';
import type { AssistantCard, AssistantCart, CartProduct } from '../../chat/records';
import { ProductsCard } from '../../products/ProductsCard';
import type {
  ActionDecision,
  ConfirmRequest,
  ReadCode,
  ReceiptAnswers,
  ReceiptQuestions,
  ReceiptReading,
} from '../../protocol/records';
import { ReceiptCard } from '../../receipts/ReceiptCard';
import { ReceiptPrepare } from '../../receipts/ReceiptPrepare';
import { codesText, hasFieldToCheck } from '../../receipts/receiptView';
import { StructuredTable } from '../../tables/StructuredTable';
import { CartAddedCard } from '../CartAddedCard';
import { ChoicesCard } from '../ChoicesCard';
import { ConfirmCard } from '../confirm/ConfirmCard';
import { DashboardCard } from '../DashboardCard';
import { DocImage, HelpImage } from '../images/AnswerImages';
import { ReceiptQuestionsCard } from '../questions/ReceiptQuestionsCard';

/** What the cards of a conversation can do and need to know. */
export type CardActions = {
  /**
   * A function rather than a value, so that the id is read at the moment it is needed; null when
   * there is none.
   */
  getSessionId: () => string | null;
  /** Sends a text as the user's next message; false when it cannot be sent now. */
  onCommand?: (text: string) => boolean;
  canCommand?: boolean;
  onReceiptAnswers?: (text: string, answers: ReceiptAnswers) => boolean;
  /** Whether other answers than those given can still be sent. */
  canCorrect?: (questions: ReceiptQuestions) => boolean;
  onPageProducts?: (cardIndex: number, page: number) => Promise<void>;
  onLoadMoreProducts?: (cardIndex: number) => Promise<void>;
  /** By `cartKeyOf`. */
  cartQtyOf?: (cartKey: string) => number;
  onAddToCart?: (product: CartProduct, qty: number) => unknown;
  onAddAllToCart?: AssistantCart['addAll'];
  onOpenCart?: () => void;
  onDashboardPeriod?: (cardIndex: number, period: string) => Promise<void>;
  /**
   * Holds ids of actions, like the keys of confirmDecisions.
   */
  supersededIds?: ReadonlySet<string>;
  /** The request that one has to wait for. */
  holderOf?: (request: ConfirmRequest) => ConfirmRequest | undefined;
  /** By the id of the action. */
  confirmDecisions?: ReadonlyMap<string, ActionDecision>;
  onConfirmDecided?: (actionId: string, decision: ActionDecision) => void;
  canPrepareReceipt?: boolean;
  /** By the id of the photo. */
  receiptCodes?: ReadonlyMap<string, readonly ReadCode[]>;
};

type AnswerCardProps = CardActions & {
  card: AssistantCard;
  /**
   * The place of the card, handed back to the paging and period handlers as cardIndex and used in
   * the test ids.
   */
  index: number;
  messageId: string;
  isNewest: boolean;
};

/**
 * Stands in for a missing page handler: ProductsCard gets a rejected promise, which it can treat
 * like any page that failed to come.
 */
const cannotPage = () => Promise.reject(new Error('paging unavailable'));

export function AnswerCard({ card, index, messageId, isNewest, ...actions }: AnswerCardProps) {
  const { canCommand = false, onCommand } = actions;
  // For the kind 'table-card', message 'm1' and index 0 this gives 'assistant-table-card-m1-0'.
  // The receipt's footer gets the same function, so its ids follow the same pattern.
  const testIdOf = (kind: string) => `assistant-${kind}-${messageId}-${index}`;
  // Choices and questions are open for a first answer in the newest message alone, and just while
  // a text can be sent.
  const isActive = isNewest && canCommand;
  // There is no default branch, so a new kind of card needs a case of its own here to be drawn.
  switch (card.kind) {
    case 'help':
      return <HelpImage image={card.image} />;
    case 'docImage':
      return <DocImage testID={testIdOf('doc-image')} image={card.image} />;
    case 'choices':
      return (
        <ChoicesCard
          testID={testIdOf('choices')}
          choices={card.choices}
          onChoose={onCommand}
          active={isActive}
        />
      );
    case 'questions':
      // Correcting depends on canCommand but not on isNewest, so answers in an older message may
      // still be changed where canCorrect allows it.
      return (
        <ReceiptQuestionsCard
          testID={testIdOf('receipt-questions')}
          questions={card.questions}
          onSubmit={actions.onReceiptAnswers}
          active={isActive}
          canCorrect={canCommand ? actions.canCorrect : undefined}
        />
      );
    case 'receipt':
      return (
        <ReceiptCard
          testID={testIdOf('receipt')}
          receipt={card.receipt}
          footer={<ReceiptFooter {...actions} receipt={card.receipt} testIdOf={testIdOf} />}
        />
      );
    case 'table':
      return <StructuredTable testID={testIdOf('table-card')} table={card.table} />;
    case 'products': {
      // Taken out as constants so that the check for undefined still holds inside the arrow
      // functions below. With the index 2, a request for page 3 becomes onPageProducts(2, 3).
      const { onPageProducts, onLoadMoreProducts } = actions;
      return (
        <ShareOfWidth>
          <ProductsCard
            testID={testIdOf('products')}
            products={card.products}
            onPage={onPageProducts ? (page) => onPageProducts(index, page) : cannotPage}
            onLoadMore={onLoadMoreProducts && (() => onLoadMoreProducts(index))}
            cartQtyOf={actions.cartQtyOf}
            onCommand={(text) => onCommand?.(text)}
            canCommand={canCommand}
            onAddToCart={actions.onAddToCart}
            onAddAllToCart={actions.onAddAllToCart}
          />
        </ShareOfWidth>
      );
    }
    case 'confirm': {
      // The id finds whether the request was superseded and how it was decided; holderOf needs the
      // whole request instead.
      const { action_id: actionId } = card.confirm;
      return (
        <ConfirmCard
          testID={testIdOf('confirm')}
          confirm={card.confirm}
          superseded={actions.supersededIds?.has(actionId)}
          heldBy={actions.holderOf?.(card.confirm)}
          resolved={actions.confirmDecisions?.get(actionId)}
          onDecided={actions.onConfirmDecided}
          getSessionId={actions.getSessionId}
        />
      );
    }
    case 'dashboard': {
      // Without a handler the card gets undefined, and choosing a period does nothing.
      const { onDashboardPeriod } = actions;
      return (
        <DashboardCard
          testID={testIdOf('dashboard')}
          data={card.dashboard}
          onPeriod={onDashboardPeriod && ((period) => onDashboardPeriod(index, period))}
        />
      );
    }
    // A note that carries a cart line becomes a card with a button to the cart; any other is a
    // plain caption.
    case 'note':
      return card.cart ? (
        <CartAddedCard
          testID={testIdOf('cart')}
          text={card.text}
          line={card.cart}
          onOpenCart={actions.onOpenCart}
        />
      ) : (
        <AppText variant="caption" tone="secondary">
          {card.text}
        </AppText>
      );
  }
}

/** Goods take four fifths of the conversation, on the side of the assistant. */
function ShareOfWidth({ children }: { children: ReactNode }) {
  const { space } = useTheme();
  const { width } = useWindowDimensions();
  // The conversation's width is the window less a margin on both sides: with a window of 400 and a
  // margin of 16, (400 - 32) * 0.8 gives 294.4. The hook draws it again when the window changes
  // size.
  return <View style={{ width: (width - 2 * space[4]) * 0.8, alignSelf: 'flex-end' }}>{children}</View>;
}

type ReceiptFooterProps = Pick<
  CardActions,
  'receiptCodes' | 'canPrepareReceipt' | 'getSessionId' | 'holderOf'
> & {
  receipt: ReceiptReading;
  testIdOf: (kind: string) => string;
};

function ReceiptFooter({
  receipt,
  receiptCodes,
  canPrepareReceipt,
  getSessionId,
  holderOf,
  testIdOf,
}: ReceiptFooterProps) {
  const { attachment_id: attachmentId, kind } = receipt;
  // Both parts of the footer hang on the photo's id, the codes as their key and the preparation as
  // its input, so without one there is no footer.
  if (!attachmentId) return null;
  // A photo without an entry counts as having no codes, which leaves out the line of codes but not
  // the preparation.
  const codes = receiptCodes?.get(attachmentId) ?? [];
  return (
    <>
      {codes.length > 0 && (
        <AppText testID={testIdOf('receipt-codes')} variant="caption" tone="secondary">
          {codesText(codes)}
        </AppText>
      )}
      {canPrepareReceipt && kind !== 'batch_summary' && hasFieldToCheck(receipt) && (
        <ReceiptPrepare
          testID={testIdOf('receipt-prepare')}
          receipt={receipt}
          attachmentId={attachmentId}
          getSessionId={getSessionId}
          holderOf={holderOf}
        />
      )}
    </>
  );
}
