import { Component, type ReactNode } from 'react';
import { AppText } from '@/design/AppText';

type CardBoundaryProps = {
  /** What the card shows: with other content it is drawn once more. */
  content: object;
  /** Still stands there when the card cannot be drawn. */
  rest?: ReactNode;
  children: ReactNode;
};
type CardBoundaryState = { content: object; hasFailed: boolean };

/** Puts a line in the place of a card that cannot be drawn, so that the conversation goes on around it. */
export class CardBoundary extends Component<CardBoundaryProps, CardBoundaryState> {
  override state: CardBoundaryState = { content: this.props.content, hasFailed: false };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  static getDerivedStateFromProps = ({ content }: CardBoundaryProps, state: CardBoundaryState) =>
    content === state.content ? null : { content, hasFailed: false };

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return (
      <>
        <AppText variant="caption" tone="secondary">
          این بخش نمایش داده نشد.
        </AppText>
        {this.props.rest}
      </>
    );
  }
}
