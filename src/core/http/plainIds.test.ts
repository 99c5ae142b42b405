/*
 * Checks that record ids are found at any depth and put into small letters, while tokens, file
 * names and the names kept as written stay untouched.
 */
import { plainIds } from './plainIds';

const CAPITALS = '8ECC3937-670B-4506-9583-34FFE6D70F3E';
const SMALL = CAPITALS.toLowerCase();

test('ids of records are put into small letters, and nothing else', () => {
  const said = {
    orderHeaderId: CAPITALS,
    list: [{ warehouseId: CAPITALS, partNumber: 'NX-1020' }, null],
    imageName: `${CAPITALS}.JPG`,
    refreshToken: CAPITALS,
    captchaId: CAPITALS,
    events: [{ action_id: CAPITALS }, { transaction_id: CAPITALS }],
    amount: 5,
  };
  // `transaction_id` merely ends in `action_id`; the kept names have to match as a whole, so its
  // value is changed.
  expect(plainIds(said)).toEqual({
    ...said,
    orderHeaderId: SMALL,
    list: [{ warehouseId: SMALL, partNumber: 'NX-1020' }, null],
    events: [{ action_id: CAPITALS }, { transaction_id: SMALL }],
  });
  expect([plainIds(CAPITALS), plainIds(null), plainIds('NX')]).toEqual([SMALL, null, 'NX']);
});
