export { CollectionDetailScreen as default } from '@/features/warehouse/collection/picking/CollectionDetailScreen';
