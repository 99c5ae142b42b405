/** The menu that opens the list and the cards. */
export const CUSTOMER_CARD_MENU_PATH = '/accounting/customer-card';
export const CUSTOMER_CARD_TITLE = 'کارت حساب طرف مقابل';
