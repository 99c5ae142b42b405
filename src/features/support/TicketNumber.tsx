/*
 * Shows the number of a ticket as `ticketNoLabel` words it, in a variant the caller may choose.
 */
import { StyleSheet } from 'react-native';
import { AppText, type AppTextProps } from '@/design/AppText';
import { ticketNoLabel } from './rules';

type TicketNumberProps = Pick<AppTextProps, 'variant' | 'selectable'> & {
  ticketNo: string | null | undefined;
};

/** It reads from left to right among the Persian text. */
export const TicketNumber = ({ ticketNo, variant = 'label', selectable }: TicketNumberProps) => (
  <AppText {...{ dir: 'ltr' }} variant={variant} selectable={selectable} style={styles.number}>
    {ticketNoLabel(ticketNo)}
  </AppText>
);

/**
 * Digits of equal width keep numbers that stand below each other in line.
 */
const styles = StyleSheet.create({ number: { fontVariant: ['tabular-nums'] } });
