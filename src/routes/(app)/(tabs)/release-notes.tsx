export { ReleaseNotesScreen as default } from '@/frame/update/ReleaseNotesScreen';
