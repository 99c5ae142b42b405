import { useMutation } from '@tanstack/react-query';
import { api } from '@/core/services';

export type ChangePasswordBody = { otp: number; newPassword: string; confirmPassword: string };

export async function changePassword(body: ChangePasswordBody): Promise<void> {
  await api.sec.post('changePassword', body);
}

export const useChangePassword = () => useMutation({ mutationFn: changePassword });
