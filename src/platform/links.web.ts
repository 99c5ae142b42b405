import type { LinksPlatform } from './links.types';

export const links: LinksPlatform = {
  async open(url) {
    if (/^https?:/i.test(url)) window.open(url, '_blank', 'noopener');
    // These hand over to another program. Any other scheme could run script in this page.
    else if (/^(tel|sms|mailto|geo):/i.test(url)) window.location.assign(url);
    else throw new Error('No program opens this address');
  },
  async openAppSettings() {
    throw new Error('The browser has no settings page for the app');
  },
};
