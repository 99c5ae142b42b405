import { useState } from 'react';
import { ProvincePicker, SupplierPicker } from '@/design/pickers/domainPickers';
import { SelectField } from '@/design/pickers/SelectField';
import { TreeSelect } from '@/design/pickers/TreeSelect';

const WORDS = ['روغن', 'فیلتر', 'لنت', 'تسمه', 'شمع', 'باتری', 'لاستیک', 'چراغ', 'آینه', 'پمپ'];
const GOODS = Array.from({ length: 20_000 }, (_, index) => ({
  value: String(index),
  label: `${WORDS[index % 10]} ${WORDS[Math.floor(index / 10) % 10]} مدل ${index}`,
  detail: `کد ${100_000 + index} - انبار ${index % 7}`,
}));
const SUPPLIERS = ['پخش البرز', 'بازرگانی آریا', 'قطعه‌سازان شرق', 'تامین‌کالای جنوب'];
const PROVINCES = [
  { value: 'tehran', label: 'تهران' },
  { value: 'shiraz', label: 'فارس' },
  { value: 'marvdasht', label: 'مرودشت', depth: 1 },
  { value: 'yazd', label: 'یزد' },
];
const TREE = WORDS.map((title, branch) => ({
  id: `b${branch}`,
  title,
  children: WORDS.slice(0, 4).map((child, index) => ({
    id: `b${branch}-${index}`,
    title: `${child} ${index + 1}`,
    children: index === 0 ? [{ id: `b${branch}-0-0`, title: `${title} ویژه` }] : undefined,
  })),
}));

export function PickersSection() {
  const [good, setGood] = useState<string | null>(null);
  const [suppliers, setSuppliers] = useState(['پخش البرز', 'بازرگانی آریا']);
  const [province, setProvince] = useState<string | null>('shiraz');
  const [categories, setCategories] = useState(['b1-0-0']);
  return (
    <>
      <SelectField
        label="کالا"
        required
        clearable
        value={good}
        options={GOODS}
        onChange={setGood}
        testID="kit-good"
      />
      <SelectField
        label="انبار"
        value={null}
        options={[]}
        onChange={setGood}
        hint="انبار مبدأ"
        testID="kit-none"
      />
      <SelectField
        label="بانک"
        value="1"
        valueLabel="بانک ملت"
        options={[]}
        onChange={setGood}
        error="حساب بسته است"
      />
      <SelectField label="صندوق" disabled value={null} options={GOODS} onChange={setGood} />
      <SupplierPicker options={SUPPLIERS} selected={suppliers} onChange={setSuppliers} />
      <ProvincePicker options={PROVINCES} value={province} onChange={setProvince} />
      <TreeSelect
        nodes={TREE}
        mode="multi"
        selected={categories}
        onChange={setCategories}
        emptyText="دسته‌ای نیست."
        testID="kit-tree"
      />
    </>
  );
}
