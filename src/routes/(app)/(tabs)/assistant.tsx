export { AssistantScreen as default } from '@/features/assistant/screen/AssistantScreen';
