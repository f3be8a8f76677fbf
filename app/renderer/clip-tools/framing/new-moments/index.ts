export { useNewMomentFraming } from './use-new-moment-framing.ts'
