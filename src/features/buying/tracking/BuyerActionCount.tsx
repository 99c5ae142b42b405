import type { Count } from '@/frame/navigation/BottomBar';
import { useBuyerActionCount } from './queries';

/** How many orders wait for the buyer. */
export const BuyerActionCount: Count = ({ children }) => children(useBuyerActionCount());
