/*
 * Runs `useFormSave` and `FormSheet` together in a small form with two required fields. The
 * message by the save button must follow the form while it is edited: the next mistake replaces a
 * mended one, and a failed save is forgotten at the next change.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { showWidget } from '@/testing/render';
import { TextField } from '../inputs/TextField';
import { FormSheet, useFormSave } from './FormSheet';

function NameForm({ write }: { write: () => Promise<never> }) {
  const [form, setForm] = useState({ name: '', code: '' });
  // The mistakes are worked out anew on each render. A filled field spreads `false`, which adds no
  // key, so an empty object means the form can be sent.
  const saving = useFormSave(form, {
    ...(!form.name && { name: 'نام را بنویسید.' }),
    ...(!form.code && { code: 'کد را بنویسید.' }),
  });
  return (
    <FormSheet
      name="party"
      title="طرف حساب"
      saving={saving}
      busy={false}
      onSave={() => saving.save({ write, failed: 'ثبت نشد.', onSaved: () => {} })}
      onClose={() => {}}
    >
      {(['name', 'code'] as const).map((field) => (
        <TextField
          key={field}
          testID={field}
          value={form[field]}
          error={saving.errors[field]}
          onChangeText={(text) => setForm({ ...form, [field]: text })}
        />
      ))}
    </FormSheet>
  );
}

test('the message by the button is true of the form as it stands', async () => {
  // A plain `Error`, not an `ApiError`, so the text shown is the `failed` one given to `save`.
  const write = jest.fn().mockRejectedValue(new Error());
  await showWidget(<NameForm write={write} />);
  const message = () => screen.queryByTestId('party-form-error');
  expect(message()).toBeNull();
  await fireEvent.press(screen.getByTestId('btn-party-save'));
  expect(message()).toHaveTextContent('نام را بنویسید.');
  await fireEvent.changeText(screen.getByTestId('name'), 'نگین');
  // No second press was needed: after the first one, the hook shows whatever mistake is left.
  expect(message()).toHaveTextContent('کد را بنویسید.');
  await fireEvent.changeText(screen.getByTestId('code'), '12');
  expect(message()).toBeNull();
  expect(write).not.toHaveBeenCalled();

  await fireEvent.press(screen.getByTestId('btn-party-save'));
  expect(message()).toHaveTextContent('ثبت نشد.');
  await fireEvent.changeText(screen.getByTestId('code'), '13');
  expect(message()).toBeNull();
});
