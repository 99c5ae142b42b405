export { PersonnelDetailScreen as default } from '@/features/hr/personnel/record/PersonnelDetailScreen';
