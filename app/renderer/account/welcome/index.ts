export { isMissingOnboarding } from './onboarding-state.ts'
export { WelcomePage } from './welcome-page.tsx'
