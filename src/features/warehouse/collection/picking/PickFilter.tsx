import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SearchField } from '@/design/inputs/SearchField';
import { StepsAside } from '@/design/layout/StepsAside';
import type { PickingState } from './usePicking';

type PickFilterProps = {
  picking: PickingState;
  /** The test ids of the parts contain this name. */
  name: string;
};

/** Finds a line among many, and those that are still to be gathered. */
export const PickFilter = ({ picking, name }: PickFilterProps) => (
  <>
    <SearchField
      testID={`input-${name}-items-search`}
      placeholder="کد کالا، نام، تأمین‌کننده یا موقعیت"
      accessibilityLabel="جستجوی اقلام"
      value={picking.search}
      onChangeText={picking.setSearch}
    />
    <StepsAside>
      <ChipGroup
        testID={`filter-${name}-items`}
        accessibilityLabel="فیلتر اقلام"
        options={[
          { value: 'all', label: 'همه', count: picking.progress.itemsTotal },
          { value: 'pending', label: 'جمع‌آوری‌نشده', count: picking.remaining },
        ]}
        value={picking.pendingOnly ? 'pending' : 'all'}
        onChange={(value) => picking.setPendingOnly(value === 'pending')}
      />
    </StepsAside>
  </>
);
