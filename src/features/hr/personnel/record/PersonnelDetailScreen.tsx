/*
 * Shows one employee's record, or an empty one to fill in, under a header that leads back to the
 * list. The route's id decides between the two: the id of a new record asks the service for
 * nothing, while another id is read by a query whose loading, failure or refusal stands where the
 * tabs would be. What was read goes down to the tabs, where the basic form and the deletion work
 * on the record and the sub-record sections need only its id. A creation or a deletion may end in
 * a navigation, but only while this screen is still in front.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { useShopId } from '@/core/queries';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toastStore';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { KeptContent } from '@/design/layout/KeptContent';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { QueryView } from '@/design/lists/QueryView';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { isDenied } from '../api';
import { employeeRoute, NEW_PERSONNEL_ID, PERSONNEL_ROUTE } from '../paths';
import { useDeletePersonnel, usePersonnel } from '../queries';
import type { Employee } from '../records';
import { RECORD_TABS } from '../subRecords/kinds';
import { SubRecordSection } from '../subRecords/SubRecordSection';
import { UnlessDenied } from '../UnlessDenied';
import { fullNameOf } from '../values';
import type { Removal } from '../writes';
import { PersonnelBasicForm } from './PersonnelBasicForm';

const TEXTS = {
  new: 'پرسنل جدید',
  title: 'پرسنل',
  number: (number: string) => `شماره پرسنلی ${toPersianDigits(number)}`,
  tabs: 'بخش‌های پرونده',
  locked: 'برای افزودن خانواده، تحصیلات و سوابق، ابتدا اطلاعات پایه را ثبت کنید.',
  denied: 'دسترسی به این پرسنل ندارید.',
  failed: 'دریافت اطلاعات پرسنل انجام نشد.',
  delete: 'حذف پرسنل',
  question: (name: string) => `«${name || 'این پرسنل'}» حذف شود؟ اگر حذف ممکن نباشد، پرسنل غیرفعال می‌شود.`,
  confirm: 'حذف',
  deleted: 'پرسنل حذف شد.',
  deactivated: 'حذف ممکن نبود؛ پرسنل غیرفعال شد.',
  deletedOrDeactivated: 'پرسنل حذف یا غیرفعال شد.',
} as const;

const SKELETONS = [48, 160] as const;

/**
 * Screens above the list are dismissed until it is reached; where the list is not in the stack, it
 * replaces the current screen.
 */
const backToList = () => router.dismissTo(PERSONNEL_ROUTE);

/** Everything that is kept about one employee, or an empty record for a new one. */
export function PersonnelDetailScreen() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const shop = useShopId();
  // A new shop or id gives a new key, so the whole record mounts again: the open tab, the asked
  // deletion and the form's own state can't pass from one employee to another.
  return <PersonnelRecord key={`${shop} ${id}`} id={id} />;
}

function PersonnelRecord({ id }: { id: string }) {
  const isNew = id === NEW_PERSONNEL_ID;
  const query = usePersonnel(isNew ? null : id);
  // A query keeps its earlier data when a later read fails. After a refusal that data is ignored
  // here, or the header would go on showing the name and number.
  const employee = (!isDenied(query.error) && query.data) || null;
  return (
    <>
      <ScreenHeader
        testID="header-personnel-record"
        title={isNew ? TEXTS.new : (employee && fullNameOf(employee)) || TEXTS.title}
        subtitle={employee?.personnelNumber ? TEXTS.number(employee.personnelNumber) : undefined}
        belowAppHeader
        onBack={backToList}
      />
      <Screen testID="screen-personnel-record" insetTop={false}>
        {isNew ? (
          <RecordTabs employee={null} />
        ) : (
          <UnlessDenied query={query} denied={TEXTS.denied}>
            <QueryView query={query} failed={TEXTS.failed} tellsReason={false} skeletons={SKELETONS}>
              {(read) => <RecordTabs employee={read} />}
            </QueryView>
          </UnlessDenied>
        )}
      </Screen>
    </>
  );
}

function RecordTabs({ employee }: { employee: Employee | null }) {
  const { space } = useTheme();
  const isStillInFront = useIsStillInFront();
  const [tab, setTab] = useState<(typeof RECORD_TABS)[number]['value']>('basic');
  const kinds = RECORD_TABS.find(({ value }) => value === tab)?.kinds ?? [];

  // Gives the form whether it was left. On false the form is still mounted, and it drops what it
  // holds so that the created employee's values don't stay in the empty record. The route is
  // replaced rather than pushed, so going back doesn't lead to the form for a new one; without a
  // created record there is no id to open, and the list is shown instead.
  function openCreated(created: Employee | null) {
    if (!isStillInFront()) return false;
    if (created) router.replace(employeeRoute(created.employeeId));
    else backToList();
    return true;
  }

  return (
    <>
      <ChipGroup
        testID="chips-personnel-tabs"
        accessibilityLabel={TEXTS.tabs}
        options={RECORD_TABS}
        value={tab}
        onChange={setTab}
      />
      <KeptContent shown={tab === 'basic'} style={{ gap: space[3] }}>
        <PersonnelBasicForm employee={employee} onCreated={openCreated} />
        {employee && <Deletion employee={employee} />}
      </KeptContent>
      {kinds.length > 0 &&
        (employee ? (
          <View style={{ gap: space[3] }}>
            {kinds.map((kind) => (
              <SubRecordSection key={kind.endpoint} kind={kind} employeeId={employee.employeeId} />
            ))}
          </View>
        ) : (
          <InlineMessage testID="personnel-tab-locked" text={TEXTS.locked} />
        ))}
    </>
  );
}

/**
 * A record that comes back still exists, so it was deactivated; null means that it is gone. That
 * holds only if the outcome is known, hence the check of `isKnown` comes first.
 */
function outcomeTextOf({ data, isKnown }: Removal): string {
  if (!isKnown) return TEXTS.deletedOrDeactivated;
  return data ? TEXTS.deactivated : TEXTS.deleted;
}

function Deletion({ employee }: { employee: Employee }) {
  const isStillInFront = useIsStillInFront();
  // Holds the employee as it was when the button was pressed. The question and the write both use
  // this one, even if the record is read anew while the sheet is open.
  const [asked, ask] = useState<Employee | null>(null);
  const deletion = useDeletePersonnel();

  async function remove(seen: Employee) {
    // A failed write throws here, so the sheet stays open, no toast tells of a deletion and the
    // record is not left.
    const removal = await deletion.mutateAsync(seen);
    showToast(outcomeTextOf(removal));
    ask(null);
    if (isStillInFront()) backToList();
  }

  return (
    <>
      <AppButton
        testID="btn-personnel-delete"
        variant="danger"
        title={TEXTS.delete}
        onPress={() => ask(employee)}
      />
      <SheetHolder sheet={asked}>
        {(seen) => (
          <ConfirmSheet
            testID="sheet-personnel-delete"
            title={TEXTS.delete}
            message={TEXTS.question(fullNameOf(seen))}
            confirmLabel={TEXTS.confirm}
            onConfirm={() => remove(seen)}
            onClose={() => ask(null)}
          />
        )}
      </SheetHolder>
    </>
  );
}
