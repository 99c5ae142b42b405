/*
 * Serves the menus and profile of the signed-in user and keeps the push tokens of devices.
 * Identity comes from the session; devices live in the service's shared state under their device
 * id.
 */
import { notificationFixtures } from '../../src/fixtures/notifications';
import { businessNameOf, menusOf } from '../accounts';
import type { Area } from '../context';
import { ok, refuse } from '../replies';
import { readBody, requireSession } from '../requests';
import type { Device } from '../state';

export const userArea: Area = ({ state, area, serveFixtures }) => {
  const user = area('user');

  serveFixtures(notificationFixtures);

  user.get('menus', (c) => ok(menusOf(requireSession(c).business)));

  user.get('profile', (c) => {
    const { account, business } = requireSession(c);
    const { firstName, lastName, mobileNumber, profileImage, nationalCode } = account;
    // The reply carries one of two keys: the business's `nationalId` if it has one, otherwise the
    // person's `nationalCode`.
    return ok({
      firstName,
      lastName,
      mobileNumber,
      profileImage,
      ...(business.nationalId ? { nationalId: business.nationalId } : { nationalCode }),
      ownerBusinessName: businessNameOf(business),
    });
  });

  user.post('devices', async (c) => {
    const { deviceId, pushToken, ...device } = await readBody<Device>(c);
    if (!deviceId || !pushToken) return refuse(400);
    const { userId } = requireSession(c).account;
    // Registering a known device replaces its entry, even if another user held it. `userId` comes
    // last, so one sent in the body has no effect.
    state.devices.set(deviceId, { ...device, deviceId, pushToken, userId });
    return ok();
  });

  user.post('devices/delete', async (c) => {
    const { deviceId = '' } = await readBody<Device>(c);
    // A device that is unknown or belongs to someone else stays untouched, yet the reply is still
    // a success.
    if (state.devices.get(deviceId)?.userId === requireSession(c).account.userId)
      state.devices.delete(deviceId);
    return ok();
  });
};
