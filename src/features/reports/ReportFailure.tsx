import { StyleSheet } from 'react-native';
import { ApiError } from '@/core/http/envelope';
import { AppText } from '@/design/AppText';
import { ErrorState } from '@/design/feedback/ErrorState';

/** What the user is told when a report fails, and what may help. */
export type ReportGuidance = { message: string; hint: string | null };

export type Refusal = { status?: number; description?: string };

/** What the service itself said of a failure; the app's own text for its kind says nothing about a report. */
export const refusalOf = (error: unknown): Refusal =>
  error instanceof ApiError ? { status: error.status, description: error.serverMessage?.description } : {};

type ReportFailureProps = {
  guidance: ReportGuidance;
  query: { isFetching: boolean; refetch: () => unknown };
  testID: string;
};

export const ReportFailure = ({ guidance: { message, hint }, query, testID }: ReportFailureProps) => (
  <>
    <ErrorState
      testID={testID}
      message={message}
      retrying={query.isFetching}
      onRetry={() => void query.refetch()}
    />
    {hint && (
      <AppText variant="caption" tone="muted" style={styles.hint}>
        {hint}
      </AppText>
    )}
  </>
);

const styles = StyleSheet.create({ hint: { textAlign: 'center' } });
