/*
 * Draws a labelled form field that shows the chosen option and, when pressed, opens a searchable
 * sheet to choose another. The options and the loading and failure states come from plain props or
 * from a query object, and a prop wins over the query. The value belongs to the owner: a choice
 * goes out through `onChange`, and the field shows it once the owner passes the new `value` back.
 * The field itself remembers the typed search, whether the sheet is open and whether it ever was.
 * Closing also empties the search, so the next opening starts with the whole list.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { FieldError } from '../inputs/FieldError';
import { FieldArea } from '../layout/typedField';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';
import { type EmptyAction, type PickerOption, SearchPicker } from './SearchPicker';

const CHOOSE = 'انتخاب کنید';
/**
 * Shared empty arrays, so that a field without options keeps the same reference from one render to
 * the next.
 */
const NO_OPTIONS: PickerOption[] = [];
const NO_CHOICES: SelectOption[] = [];

/**
 * `value` is what `onChange` reports. `detail` isn't shown in the closed field but is searched in
 * the sheet; `leading` stands before the label in the field too.
 */
export type SelectOption = { value: string; label: string; detail?: string; leading?: ReactNode };

/** What was chosen. Where nothing was, and there is only one option, that option. */
export const onlyOr = (
  chosen: string | null | undefined,
  options: readonly Pick<SelectOption, 'value'>[] | undefined,
) => chosen ?? (options?.length === 1 ? (options[0]?.value ?? null) : null);

/** The query that loads the options. */
type OptionsQuery<Data = unknown> = {
  /**
   * Read only where the owner gives no `options`; otherwise its type doesn't matter, hence
   * `unknown`.
   */
  data?: Data;
  isLoading: boolean;
  isLoadingError: boolean;
  refetch: () => unknown;
};

/** The options, or the query that loads them; both where the options are made from what the query loads. */
type Choices =
  | { options: readonly SelectOption[]; query?: OptionsQuery }
  | { options?: undefined; query: OptionsQuery<readonly SelectOption[]> };

/**
 * The union asks for `options` or `query`, so a field with no source of options doesn't compile.
 */
export type SelectFieldProps = Choices & {
  label: string;
  value: string | null | undefined;
  onChange: (value: string | null) => void;
  placeholder?: string;
  /**
   * Only adds a star to the label; nothing is validated here.
   */
  required?: boolean;
  error?: string;
  /**
   * Gives way to `error`: the two are never shown together.
   */
  hint?: string;
  disabled?: boolean;
  /**
   * This and the next two replace what the query says, each on its own.
   */
  loading?: boolean;
  failed?: boolean;
  onRetry?: () => void;
  clearable?: boolean;
  /** Shown where `value` isn't among the options. */
  valueLabel?: string;
  /** Takes the place of the field's own sheet. */
  onOpen?: () => void;
  /**
   * Called after the field's own sheet is asked to open, so never together with `onOpen`.
   */
  onOpened?: () => void;
  emptyAction?: EmptyAction;
  testID?: string;
};

export function SelectField({
  label,
  value,
  query: source,
  options: given,
  onChange,
  placeholder = CHOOSE,
  required = false,
  error,
  hint,
  disabled = false,
  loading: isLoading,
  failed: hasFailed,
  onRetry: retry,
  clearable = false,
  valueLabel,
  onOpen,
  onOpened,
  emptyAction,
  testID,
}: SelectFieldProps) {
  // Not as defaults of the parameters: React Compiler skips a component whose defaults are computed.
  const options = given ?? (source?.data as readonly SelectOption[] | undefined) ?? NO_CHOICES;
  // `??` lets an explicit `false` win: `loading={false}` with a query still loading gives false,
  // where `||` would give true.
  const loading = isLoading ?? source?.isLoading ?? false;
  const failed = hasFailed ?? source?.isLoadingError ?? false;
  // Stays undefined when there is neither a handler nor a query to fetch again.
  const onRetry = retry ?? (source && (() => void source.refetch()));
  const { color, component, controlHeight, controlPaddingInline, space } = useTheme();
  const [open, setOpen] = useState(false);
  // Set by the first opening and never reset, so the list keeps its options after the sheet is
  // closed.
  const [everOpened, setEverOpened] = useState(false);
  const [query, setQuery] = useState('');

  const chosen = options.find((option) => option.value === value);
  // An empty `valueLabel` becomes undefined, so the placeholder is shown in its muted tone instead
  // of a blank field.
  const shownText = chosen?.label ?? (valueLabel || undefined);
  // A form may hold many fields with long lists: only a field that was opened prepares its list.
  const pickerOptions = everOpened ? options.map(toPickerOption) : NO_OPTIONS;
  // Looks at `value`, not at `chosen`: a value that no option has can still be cleared. The clear
  // button stands beside the main button, not inside it, so clearing doesn't open the sheet.
  const canClear = clearable && Boolean(value) && !disabled;

  const press = () => {
    if (onOpen) {
      onOpen();
      return;
    }
    setEverOpened(true);
    setOpen(true);
    onOpened?.();
  };
  // Every way out of the sheet passes here; turning off `open` alone would leave the old search
  // for the next opening.
  const close = () => {
    setOpen(false);
    setQuery('');
  };

  return (
    <FieldArea style={{ gap: space[1] }}>
      {/* The button below says it too. */}
      <AppText variant="label" importantForAccessibility="no">
        {required ? `${label} *` : label}
      </AppText>
      <View
        style={[
          styles.box,
          {
            minHeight: controlHeight.lg,
            borderRadius: component.fieldRadius,
            borderColor: error ? component.fieldErrorBorder : component.fieldBorder,
            backgroundColor: disabled ? color.bgCanvas : component.fieldBg,
          },
          disabled && styles.disabled,
        ]}
      >
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${label}: ${shownText ?? placeholder}`}
          accessibilityState={{ disabled }}
          testID={testID}
          disabled={disabled}
          onPress={press}
          style={[
            styles.control,
            { gap: space[2], paddingHorizontal: controlPaddingInline.md, paddingVertical: space[2] },
          ]}
        >
          {chosen?.leading}
          <AppText tone={shownText === undefined ? 'muted' : 'primary'} style={styles.text}>
            {shownText ?? placeholder}
          </AppText>
          <MdiIcon name="chevron-down" size={20} color={color.textMuted} />
        </Pressable>
        {canClear && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`پاک کردن ${label}`}
            testID={testID && `${testID}-clear`}
            hitSlop={8}
            onPress={() => onChange(null)}
            style={{ paddingEnd: controlPaddingInline.md }}
          >
            <MdiIcon name="close-circle" size={18} color={color.textMuted} />
          </Pressable>
        )}
      </View>
      {error ? (
        <FieldError text={error} />
      ) : hint ? (
        <AppText variant="caption" tone="muted">
          {hint}
        </AppText>
      ) : null}
      <SearchPicker
        visible={open}
        title={label}
        placeholder={`جستجوی ${label}`}
        options={pickerOptions}
        query={query}
        onQueryChange={setQuery}
        selectedValue={value}
        loading={loading}
        error={failed}
        onRetry={onRetry}
        emptyAction={
          emptyAction && {
            label: emptyAction.label,
            // The sheet is told to close before the owner's action runs, since that action may
            // lead elsewhere.
            onPress: () => {
              close();
              emptyAction.onPress();
            },
          }
        }
        onSelect={(option) => {
          onChange(option.value);
          close();
        }}
        onClose={close}
        testID={testID && `${testID}-picker`}
      />
    </FieldArea>
  );
}

/**
 * Label and detail are joined so that either can be found: 'مرکزی' with the detail 'تهران' is
 * searched as 'مرکزی تهران'.
 */
function toPickerOption({ value, label, detail, leading }: SelectOption): PickerOption {
  return { value, title: label, detail, leading, searchText: `${label} ${detail ?? ''}` };
}

const styles = StyleSheet.create({
  box: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  disabled: { opacity: 0.7 },
  control: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center' },
  text: { flex: 1 },
});
