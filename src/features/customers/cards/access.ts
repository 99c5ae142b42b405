import { MENU_PATHS } from '@/frame/navigation/menuPaths';

/** The menu that opens the list and the cards. */
export const CUSTOMER_CARD_MENU_PATH: string = MENU_PATHS.customerCard;
export const CUSTOMER_CARD_TITLE = 'کارت حساب طرف مقابل';
