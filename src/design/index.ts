/** What the design system offers to screens. */
export { AppText } from './AppText';
export { DateField } from './calendar/DateField';
export { DateRangeField } from './calendar/DateRangeField';
export { JalaliCalendar } from './calendar/JalaliCalendar';
export { nextRange } from './calendar/range';
export { DonutChart, LineChart, prepareSlices, SolvaneChart } from './charts';
export { AppButton } from './feedback/AppButton';
export { EmptyState } from './feedback/EmptyState';
export { ErrorState } from './feedback/ErrorState';
export { InfoHint } from './feedback/InfoHint';
export { InlineMessage } from './feedback/InlineMessage';
export { Skeleton } from './feedback/Skeleton';
export { showToast, ToastHost } from './feedback/toast';
export { Avatar } from './figures/Avatar';
export { BarList } from './figures/BarList';
export { FA_ICONS, FaIcon } from './figures/FaIcon';
export { KpiGrid } from './figures/KpiGrid';
export { RankedList } from './figures/RankedList';
export { StatTiles } from './figures/StatTiles';
export { StatusHistory, stagePalette } from './figures/StatusHistory';
export { SummaryTile } from './figures/SummaryTile';
export { AmountValue } from './format/AmountValue';
export { AmountDisplayContext, useAmountDisplayMode, useMoneyFormat } from './format/amountDisplay';
export { Money } from './format/Money';
export { CropMoveArea } from './images/CropMoveArea';
export { ImageCropper } from './images/ImageCropper';
export { ImageLightbox } from './images/ImageLightbox';
export { TurnedImage } from './images/TurnedImage';
export { ChipGroup } from './inputs/ChipGroup';
export { MoneyField } from './inputs/MoneyField';
export { OtpInput } from './inputs/OtpInput';
export { SearchField } from './inputs/SearchField';
export { SegmentedControl } from './inputs/SegmentedControl';
export { TextField } from './inputs/TextField';
export { ToggleSwitch } from './inputs/ToggleSwitch';
export { Badge } from './layout/Badge';
export { Card } from './layout/Card';
export { CountBadge } from './layout/CountBadge';
export { EnvironmentBadge } from './layout/EnvironmentBadge';
export { GradientFill } from './layout/GradientFill';
export { KeyboardAwareView } from './layout/KeyboardAwareView';
export { Screen } from './layout/Screen';
export { ScreenHeader } from './layout/ScreenHeader';
export {
  BrandPicker,
  CityPicker,
  ProvincePicker,
  SalesGroupPicker,
  SupplierPicker,
} from './pickers/domainPickers';
export { SearchableChoiceList } from './pickers/SearchableChoiceList';
export { PICKER_LIMIT, SearchPicker } from './pickers/SearchPicker';
export { SelectField } from './pickers/SelectField';
export { TreeSelect } from './pickers/TreeSelect';
export { BottomSheet } from './sheets/BottomSheet';
export { CheckRow } from './sheets/CheckRow';
export { FilterButton } from './sheets/FilterButton';
export { FormSection } from './sheets/FormSection';
export { SortDropdown } from './sheets/SortDropdown';
export { CollapsibleCard } from './text/CollapsibleCard';
export { FitText } from './text/FitText';
export { ItemUseRow } from './text/ItemUseRow';
export { Marquee } from './text/Marquee';
export { ScrollToTopButton, useScrollToTop } from './text/ScrollToTopButton';
export { TwoLineTitle } from './text/TwoLineTitle';
export { VehicleBadges } from './text/VehicleBadges';
export { createTheme, fontFamilyForWeight, fonts, ThemeProvider, toneColors, useTheme } from './theme';
