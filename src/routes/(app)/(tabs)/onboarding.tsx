export { OnboardingScreen as default } from '@/frame/onboarding/OnboardingScreen';
