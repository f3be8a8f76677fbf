export { CreditsPanel } from './credits-panel.tsx'
export { PhoneCredits } from './phone-credits.tsx'
