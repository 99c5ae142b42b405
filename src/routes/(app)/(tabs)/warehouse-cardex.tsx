export { CardexScreen as default } from '@/features/warehouse/cardex/CardexScreen';
