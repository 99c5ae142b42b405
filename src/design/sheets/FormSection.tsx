/*
 * Stacks a title, the inputs below it and their error in one `FieldArea`. `required` only adds a
 * star to the title: the owner does the checking and passes the result as `error`.
 */
import type { ReactNode } from 'react';
import { AppText } from '../AppText';
import { FieldError } from '../inputs/FieldError';
import { FieldArea } from '../layout/typedField';
import { useTheme } from '../theme';

type FormSectionProps = {
  title: string;
  /** Marks the title: the form isn't taken without a choice. */
  required?: boolean;
  error?: string | null;
  children?: ReactNode;
};

export function FormSection({ title, required = false, error, children }: FormSectionProps) {
  const { space } = useTheme();
  return (
    <FieldArea style={{ gap: space[2] }}>
      <AppText variant="label">{required ? `${title} *` : title}</AppText>
      {children}
      <FieldError text={error} />
    </FieldArea>
  );
}
