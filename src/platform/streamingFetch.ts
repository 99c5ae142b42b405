/** React Native's own `fetch` gives a reply only once it is whole. */
export { fetch as streamingFetch } from 'expo/fetch';
