/** The picture view of the app: it sends request headers in the browser too, and keeps its own cache. */
export { Image, type ImageSource } from 'expo-image';
