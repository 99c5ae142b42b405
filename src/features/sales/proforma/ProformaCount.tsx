import type { Count } from '@/frame/navigation/BottomBar';
import { useProformaCount } from './queries';

/** How many proformas wait for the buyer. */
export const ProformaCount: Count = ({ children }) => children(useProformaCount());
