export { LeaveMissionScreen as default } from '@/features/hr/LeaveMissionScreen';
