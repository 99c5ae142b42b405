export { CollectionGroupScreen as default } from '@/features/warehouse/collection/group/CollectionGroupScreen';
