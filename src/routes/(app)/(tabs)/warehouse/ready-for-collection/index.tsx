export { ReadyForCollectionScreen as default } from '@/features/warehouse/collection/ReadyForCollectionScreen';
