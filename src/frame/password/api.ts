import { useMutation } from '@tanstack/react-query';
import { api } from '@/core/services';
import { AT_ONCE } from '../signIn/api';

export type ChangePasswordBody = { otp: number; newPassword: string; confirmPassword: string };

export async function changePassword(body: ChangePasswordBody): Promise<void> {
  await api.sec.post('changePassword', body);
}

export const useChangePassword = () => useMutation({ ...AT_ONCE, mutationFn: changePassword });
