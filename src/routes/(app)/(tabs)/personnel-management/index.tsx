export { PersonnelListScreen as default } from '@/features/hr/personnel/list/PersonnelListScreen';
