import { Pressable } from 'react-native';
import { AppText } from '../AppText';
import { MdiIcon, type MdiName } from '../MdiIcon';
import { useTheme } from '../theme';

const WHITE = '#ffffff';

type PhotoButtonProps = {
  icon?: MdiName;
  label: string;
  /** The text on the button, where it is shorter than the `label` that screen readers say. */
  title?: string;
  disabled?: boolean;
  /** As high and as round as an ordinary button, to stand beside one. */
  large?: boolean;
  onPress: () => void;
  testID: string;
};

/** An outlined button over a photo on a black ground. */
export function PhotoButton({
  icon,
  label,
  title = label,
  disabled = false,
  large = false,
  onPress,
  testID,
}: PhotoButtonProps) {
  const theme = useTheme();
  return (
    <Pressable
      testID={testID}
      role="button"
      aria-label={label}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'center',
        columnGap: theme.space[1],
        minHeight: theme.controlHeight[large ? 'lg' : 'md'],
        paddingHorizontal: theme.space[3],
        borderWidth: 1,
        borderColor: WHITE,
        borderRadius: large ? theme.component.buttonRadius : theme.radius.full,
        opacity: disabled ? 0.5 : 1,
      }}
    >
      {icon && <MdiIcon name={icon} size={18} color={WHITE} />}
      <AppText variant="caption" style={{ color: WHITE }}>
        {title}
      </AppText>
    </Pressable>
  );
}
