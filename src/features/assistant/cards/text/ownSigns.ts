/** Only beside these it is certain that a point is no separator: "12.500" may be twelve thousand. */
const POINT =
  /(?<=[0-9۰-۹])\.(?=[0-9۰-۹]+\s?(?:%(?![0-9A-Za-z])|٪|درصد)|[0-9۰-۹]{1,2}\s(?:هزار|میلیون|میلیارد))/g;
const PERCENT = /(?<=[0-9۰-۹])\s?%(?![0-9A-Za-z])/g;

/** The numbers in a text of the service with the signs of the app: "17.3%" as "17٫3٪". */
export const withOwnSigns = (text: string) => text.replace(POINT, '٫').replace(PERCENT, '٪');
